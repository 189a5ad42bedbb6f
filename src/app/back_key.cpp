// On a button that the phone's back key presses as well, where a finger could press it now. Of several such buttons
// the foremost is pressed, among equals the later one in the tree; but a page's way back before the cross of the dialog
// that it belongs to.
#include "app/popup_manager.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/scenes.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_system.h"

namespace {

class BackKey : public Component {
    REFLECT_TYPE(BackKey, Component, restsDuringDialogs, comesLast)

    bool restsDuringDialogs = false; // of a button that lies above them
    bool comesLast = false;          // of the settings' button beside pages that have a way back

protected:
    void Update() override {
        if (!Input::IsDown(Key::Back) || !PointerSystem::IsEnabled()) return;
        if (answered == Clock::unscaledTime || this != Foremost()) return;
        answered = Clock::unscaledTime; // what this uncovers waits for the next press
        Need<Button>().Click();
    }

private:
    static BackKey* Foremost() {
        BackKey* foremost = nullptr;
        int highest = INT_MIN;
        for (auto* root : Scenes::Roots())
            for (auto* key : root->GetAllInChildren<BackKey>()) {
                if (key->restsDuringDialogs && PopupManager::Instance()->ArePopupsOpen()) continue;
                auto place = key->GetObject().GetRect()->WorldBounds().Center();
                if (!Rect{{}, Screen::Size()}.Contains(place)) continue;
                auto hits = Canvas::Raycast(place);
                if (hits.empty() || !hits[0].object->IsBelow(key->GetObject())) continue;
                int order = key->comesLast ? INT_MIN + 1 : hits[0].canvas->order;
                if (order < highest || (order == highest && foremost->IsOnPageBeside(*key))) continue;
                foremost = key, highest = order;
            }
        return foremost;
    }

    bool IsOnPageBeside(const BackKey& other) const {
        auto *here = GetObject().Parent(), *there = other.GetObject().Parent();
        return here != there && there && here->IsBelow(*there);
    }

    static inline double answered = -1;
};

} // namespace
