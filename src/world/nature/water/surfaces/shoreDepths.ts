import type { BufferGeometry } from "three";

const batch = 16;

interface ShoreJob {
  geo: BufferGeometry;
  next: number;
  at: (vertex: number) => number;
}

/**
 * Works out from the water's depth how far each vertex of a lake lies from the shore, a few vertices in each frame.
 * Until then, the shore is taken for round.
 */
export class ShoreDepths {
  #jobs: ShoreJob[] = [];

  /** Queues a surface. `at` gives the metres from the shore that a vertex shall show. */
  measure(geo: BufferGeometry, at: ShoreJob["at"]): void {
    this.#jobs.push({ geo, next: 0, at });
  }

  /** Forgets a surface; call it before the surface is freed. */
  drop(geo: BufferGeometry): void {
    this.#jobs = this.#jobs.filter((job) => job.geo !== geo);
  }

  refine(budgetMs: number): void {
    if (this.#jobs.length === 0) return;
    const endMs = performance.now() + budgetMs;
    while (this.#jobs.length > 0 && performance.now() < endMs) {
      const job = this.#jobs[0];
      const { aShore } = job.geo.attributes;
      const end = Math.min(job.next + batch, aShore.count);
      for (; job.next < end; job.next++) aShore.setX(job.next, job.at(job.next));
      if (end < aShore.count) continue;
      aShore.needsUpdate = true;
      this.#jobs.shift();
    }
  }
}
