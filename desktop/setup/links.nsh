; Links such as tarnwell://group/ABC123 open the program from the first moment, and nothing once it is gone.
; Where and how is the same as with Electron's setAsDefaultProtocolClient, which says it again at each start.
!macro customInstall
  WriteRegStr HKCU "Software\Classes\tarnwell" "" "URL:tarnwell"
  WriteRegStr HKCU "Software\Classes\tarnwell" "URL Protocol" ""
  WriteRegStr HKCU "Software\Classes\tarnwell\shell\open\command" "" '"$INSTDIR\${APP_EXECUTABLE_FILENAME}" "%1"'
  ; By now the setup program has copied itself there, for a way of updating that this program doesn't have.
  RMDir /r "$LOCALAPPDATA\tarnwell-updater"
!macroend

!macro customUnInstall
  DeleteRegKey HKCU "Software\Classes\tarnwell"
  ; The copy stayed until now if a virus scanner was reading it after the installation.
  RMDir /r "$LOCALAPPDATA\tarnwell-updater"
!macroend
