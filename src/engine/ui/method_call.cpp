/*
 * Binds a text to a component and its method once, so that a call needs no search and a wrong name
 * throws while binding.
 */
#include "engine/ui/method_call.h"

#include "engine/json.h"

void MethodCall::operator()() const {
    if (component) method->call(component.Get());
}

void ReadCustom(const Json& json, MethodCall& call, JsonForm) {
    reflection::BindLater(json, [&call, text = json.get<std::string>()](Object& holder) {
        // The last dot divides: "../Panel.Close" gives "../Panel" and "Close", and the dots of the
        // path stay in it.
        auto dot = text.rfind('.');
        auto path = text.substr(0, dot), name = dot == text.npos ? "" : text.substr(dot + 1);
        auto* target = path.empty() ? &holder : holder.Find(path);
        if (!target) throw std::runtime_error("no object at \"" + path + "\" to call " + name + " of");
        for (auto& component : target->Components()) {
            auto* method = component->GetType().FindMethod(name);
            if (!method) continue;
            call.text = text;
            call.component = component.get();
            call.method = method;
            return;
        }
        throw std::runtime_error(target->Path() + " has no method \"" + name + "\"");
    });
}

// The text as it was read, so it can be written even when the component is gone.
void WriteCustom(const MethodCall& call, std::string& out, JsonForm) { WriteText(call.text, out); }
