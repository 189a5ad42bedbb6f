// Every lesson of the game, named as in data/TutorialData.json. A new one goes to the end.
// Headers of other rooms only declare the type, so that a new lesson recompiles few files.
#pragma once

#include "engine/reflect.h"

// One list makes both the enumeration and the names by which data files know it.
#define TUTORIAL_TYPES(...)                        \
    enum class TutorialType : int { __VA_ARGS__ }; \
    REFLECT_ENUM(TutorialType, __VA_ARGS__)

TUTORIAL_TYPES(Map_Start_Step_1, Battle_Start_Step_1, Battle_Start_Step_2, Battle_Start_Step_3, Battle_Start_Step_4,
               Map_Inventory_Step_1, Map_Inventory_Step_2, Map_Key_Step_1, Map_Door_Step_1, Battle_Real_Step_1,
               Map_Inventory_Step_3, Battle_Victory_Step_1, Battle_Victory_Step_2, Battle_Victory_Step_3,
               Battle_Status_Effect_1, Map_No_Space_Step_1, Map_Inventory_Step_4, City_ShrineUpgrade_Step_1,
               City_TavernUpgrade, City_ArmoryUpgrade, None, Thief_Tutorial, Warrior_Tutorial, ZoneSelection_Tutorial,
               Battle_Level_Up_Step_1, Battle_Level_Up_Step_2, Battle_Multiple_Enemies, Stylist_Step_1,
               City_Tower_Step_1, City_BuildArmory_Step_1, City_IntroTutorial_Step_1, City_IntroTutorial_Step_2,
               City_RefineryUpgrade, Arena_Intro_Step_1, Arena_Intro_Step_2, Arena_Intro_Step_3, Arena_Intro_Step_4,
               Arena_Intro_Step_5, Arena_Intro_Step_6, Arena_Intro_Step_7, Arena_Intro_Step_8, Arena_Intro_Step_9,
               Arena_Intro_Step_10, Arena_Intro_Step_11, Arena_Intro_Step_12, Alchemist_Tutorial, Sorcerer_Tutorial,
               Battle_Warrior_Step_1, Battle_Warrior_Win, Map_BackPackBlock_Step_1, Berserker_Tutorial,
               Tower_Revamp_Step_1, Battle_Warrior_Final, Battle_Start_Step_ItemInfo, Bard_Tutorial,
               Warrior_Tutorial_Idle_Use_Energy, Warrior_Tutorial_Idle_End_Turn, Warrior_Tutorial_Battle_Heal,
               Paladin_Tutorial, Necromancer_Tutorial)

#undef TUTORIAL_TYPES
