// How scripts and tests call the objects of the scene; see ScriptedPlayer.
#pragma once

#include "engine/object.h"

std::vector<Object*> ObjectsCalled(std::string_view name); // those that are active, or else the others
Object& OnlyObjectCalled(std::string_view name);           // throws when there is none or more than one

std::string NumberedName(const Object& object); // "Card#2" among siblings of one name
std::string NumberedPath(const Object& object);
std::string ShownText(const Object& object); // of its label, without marks
