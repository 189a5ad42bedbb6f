// How an item card is touched: tapped, held for its preview, dragged, bought.
#include "app/audio_system.h"
#include "app/hint.h"
#include "app/popup_manager.h"
#include "battle/combatants/character.h"
#include "battle/flow/battle_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "engine/draw/screen.h"
#include "items/backpack_inventory.h"
#include "items/card_place.h"
#include "items/inventory_check.h"
#include "items/inventory_management.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "items/item_preview_popup.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

void Item::OnPointerDown(PointerEvent& event) {
    if (!event.IsFirst()) return;
    // The flag is still up when the previous press came less than timeToDoubleTap ago, which makes
    // this the second tap. It is read before the window is restarted below, since that raises it
    // for the present press.
    if (doubleTapUseItem && CanBeUsedByDoubleTap()) AutoUseItem();
    StopTask(doubleTapRoutine);
    doubleTapRoutine = StartTask(DoubleTapWindow());
    OnTapItem.Raise(this);
    // Kept from the press to the release: a tap on the card that the hint is already about opens
    // no tip again.
    isExplained = Hint::CurrentlyAbout() == &GetObject();

    bool tooDear = InShop() && !CanBePurchase();
    if (!Grabbeable || grabbed || tooDear || !InventoryManagement::Instance()) {
        InfoRoutine = StartRoutine(HoldForInfo());
        return;
    }
    BeginDrag();
}

bool Item::CanBeUsedByDoubleTap() const {
    bool myTurn = Host && Host->IsPlayer && Host->isCurrentTurn && !Host->autoAttack;
    bool startedByHalf =
        std::any_of(currentCost.begin(), currentCost.end(), [](auto* slot) { return slot->percent == 0.5f; });
    return myTurn && !BattleManager::IsHeldUp() && !startedByHalf && statusEffects.empty() && !Exhausted() &&
           CanBeFilled() && !isBeenUsed;
}

Task<> Item::DoubleTapWindow() {
    doubleTapUseItem = true;
    // Real time, so that a slowed or hurried game does not change how fast the second tap must
    // come.
    co_await UnscaledSeconds(timeToDoubleTap);
    doubleTapUseItem = false;
}

void Item::BeginDrag() {
    auto& management = *InventoryManagement::Instance();
    grabbed = true;
    management.Hold(this);
    // Parent, index, position and scale are noted before SetParent below changes them; EndDrag
    // puts them back if nobody takes the card.
    startingParent = GetObject().Parent();
    prevPosition = GetObject().SiblingIndex();
    grabbedPosition = GetTransform().LocalPosition(); // its parent may be on the move
    grabbedScale = GetTransform().LocalScale();
    held = GetTransform().ToLocal(vec3(Input::PointerPosition(), 0));
    GetObject().SetParent(&management.GetObject());
    InfoRoutine = StartRoutine(HoldForInfo());
    AudioSystem::TriggerEvent("OnGrabItem");
    OnGrabItem.Raise(this);
    LiveScene::Tell(OnItemGrabbedEvent{.Item = this});
}

void Item::OnDrag(PointerEvent& event) {
    if (!grabbed || !event.IsFirst()) return;
    InventoryManagement::Instance()->HoverOver(CardPlace::Below(event, *this)); // may change its size
    auto& place = GetTransform();
    // Moves the card by the gap between the finger and the held point: with the card at x 100, the
    // held point at 110 and the finger at 150, it goes to 140. Hovering comes first because a new
    // size shifts that point.
    place.SetPosition(place.Position() + vec3(event.position, 0) - place.ToWorld(held));
    if (inventory) inventory->PaintSelfSlots(*this);

    vec2 screen = Screen::Size();
    // Moving 5% of the shorter screen side, 54 of 1080 pixels, ends the hold. Afterwards the
    // routine no longer runs, so the card starts to fade only once.
    bool movedOut = glm::distance(event.position, event.pressPosition) > 0.05f * std::min(screen.x, screen.y);
    if (!movedOut || !IsRunning(InfoRoutine)) return;
    StopHold();
    if (view) view->SetAlpha(0.5f, 0.1f);
}

// Ends in one of three ways: the time runs out and the preview opens, a shop card that was not
// lifted is pulled, or StopHold ends it from outside.
Task<> Item::HoldForInfo() {
    vec2 pressed = Input::PointerPosition();
    bool isPulled = false; // though it is too dear to come along: on release it says so
    for (float passed = 0; passed < timeToShowInfo && !isPulled; passed += Clock::deltaTime) {
        if (view) view->ShowHold(passed / timeToShowInfo);
        co_await NextFrame();
        isPulled = InShop() && !grabbed && glm::distance(Input::PointerPosition(), pressed) > dragDistance;
    }
    if (view) view->ShowHold(0);
    if (isPulled) co_return;
    // EndDrag and not LetGo: there is no placing sound and no released event, and the later
    // release finds nothing grabbed.
    if (grabbed) EndDrag(); // it was not put down
    ShowItemPreview();
}

void Item::StopHold() {
    StopTask(InfoRoutine);
    if (view) view->ShowHold(0);
}

void Item::OnPointerUp(PointerEvent& event) {
    if (!event.IsFirst()) return;
    OnPointerUpEv.Raise(this);
    // Has to be read before StopHold below. A hold that still runs means that the card was neither
    // held to the end nor dragged away.
    bool isTap = IsRunning(InfoRoutine) && !event.cancelled && !event.used;
    bool isPulled = glm::distance(event.position, event.pressPosition) > Draggable::dragDistance;
    if (isPulled && !grabbed && !event.cancelled && InShop() && !CanBePurchase()) {
        isTap = false;
        Refuse();
        Hint::Say(GetObject(), GoldMissing(float(Price()), Purse::OfRun().Gold()));
    }
    UpdateToolTip(false);
    StopHold();
    if (grabbed && !event.dragged) LetGo(); // else its new place is told first
    if (isTap && !isExplained) UpdateToolTip(true);
}

void Item::OnEndDrag(PointerEvent& event) {
    if (grabbed && event.IsFirst()) LetGo();
}

// False once the parent it was taken from is gone, or while the dialog around that parent takes no
// touches.
bool Item::MayStayInHand() const {
    if (!Grabbeable || !startingParent) return false;
    auto* dialog = startingParent->GetInParents<BasePopUp>();
    return !dialog || dialog->TakesTouches();
}

void Item::LetGo() {
    StopHold();
    EndDrag();
    AudioSystem::TriggerEvent("OnPlaceItem");
    LiveScene::Tell(OnItemReleasedEvent{.Item = this});
}

void Item::EndDrag() {
    auto& management = *InventoryManagement::Instance();
    grabbed = false;
    management.Hold(nullptr);
    if (inventory) inventory->ClearProyection();
    if (view) view->SetAlpha(1, 0);
    // Whoever received the card has given it another parent by now; its place is then left alone.
    bool isTaken = GetObject().Parent() != &management.GetObject();
    if (!isTaken && !startingParent) GetObject().Destroy(); // with the dialog that showed it
    else if (!isTaken) {
        // The parent comes first, as index, position and scale are relative to it.
        GetObject().SetParent(startingParent.Get());
        GetObject().SetSiblingIndex(prevPosition);
        GetTransform().SetLocalPosition(grabbedPosition);
        GetTransform().SetLocalScale(grabbedScale);
    }
    OnDropItem.Raise(this);
}

void Item::UpdateToolTip(bool shown) {
    if (view) view->ShowHold(0);
    OnItemShowInfo.Raise(this, shown);
}

void Item::ShowItemPreview() {
    auto* popups = PopupManager::Instance();
    if (!popups) return;
    auto* popup = popups->OpenPopup<ItemPreviewPopup>(itemPreviewPopup, InventoryCheck::LayerInFront());
    popup->SetStartPosition(GetTransform().Position());
    popup->SetupItem(*this, Host.Get(), HostStats);
    LiveScene::Tell(OnItemInfoOpenEvent{.Item = this});
    OnItemPreviewOpened.Raise(this);
}

// ---- price

bool Item::CanBePurchase() const { return Purse::OfRun().CanPay({.gold = float(Price())}); }

// No value takes the price off. Without a view the price is still stored, and nothing is drawn.
void Item::SetPrice(std::optional<int> gold) {
    price = gold;
    if (!view) return;
    if (price) view->ShowPrice(*price, CanBePurchase());
    else view->HidePrice();
}
