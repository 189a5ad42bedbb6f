// How a pet is won, step by step.
#pragma once

class PetScriptable;

void ShowHowToUnlock(const PetScriptable& pet); // in a dialog
