#pragma once

// Queues each menu tutorial whose condition the player has met. A condition holds only if the player can finish the
// tutorial, because the first one in the queue blocks the others.
void CheckTutorialFocus();

// The player left the level popup without a booster. A lesson that is ignored twice makes way for the others until the
// next start.
void IgnoreBoosterLesson();

// What the tutorials point at: the id of the first such craft, or -1.
int FirstShipToUnlock();
int FirstShipToEvolve();
int FirstDroneToUnlock();
