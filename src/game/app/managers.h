#pragma once

// Makes what stands before the first screen and stays for as long as the game runs: the data root with the tables, the
// level design and the player's save, and the economy's door. Does so once.
void MakeManagers();
