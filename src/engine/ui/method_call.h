// A call that a scene file names: "../Panel.Close" calls Close of the first component of
// that object which offers it (REFLECT_METHODS); ".Close" means the object itself.
#pragma once

#include "engine/object.h"

class MethodCall {
public:
    void operator()() const; // nothing when the component is gone

private:
    friend void ReadCustom(const Json& json, MethodCall& call, JsonForm form);
    friend void WriteCustom(const MethodCall& call, std::string& out, JsonForm form);

    std::string text;
    Ref<Component> component;
    const Method* method = nullptr;
};
void ReadCustom(const Json& json, MethodCall& call, JsonForm form); // checks that it exists
void WriteCustom(const MethodCall& call, std::string& out, JsonForm form);
