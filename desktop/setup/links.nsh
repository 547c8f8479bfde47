; Links such as tarnwell://group/ABC123 open the program from the first moment, and nothing once it is gone.
; Where and how is the same as with Electron's setAsDefaultProtocolClient, which says it again at each start.
!macro customInstall
  WriteRegStr HKCU "Software\Classes\tarnwell" "" "URL:tarnwell"
  WriteRegStr HKCU "Software\Classes\tarnwell" "URL Protocol" ""
  WriteRegStr HKCU "Software\Classes\tarnwell\shell\open\command" "" '"$INSTDIR\${APP_EXECUTABLE_FILENAME}" "%1"'
!macroend

!macro customUnInstall
  DeleteRegKey HKCU "Software\Classes\tarnwell"
!macroend
