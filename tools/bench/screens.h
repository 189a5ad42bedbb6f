// The ways to what is measured, for an account that has everything.
#pragma once

#include "benchmark.h"

void GoToCity(RunningGame& game);
void OpenBook(RunningGame& game); // Who's Who, in the city
void OpenWardrobe(RunningGame& game);
void GoToMap(RunningGame& game);                     // the largest one
void GoToBattle(RunningGame& game);                  // the fullest one there can be
void Settle(RunningGame& game, std::string_view id); // waits for that scene, then until all of it has come
