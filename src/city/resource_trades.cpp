/*
 * Lets the player trade with a slider: one resource and gold into another, or a resource for gold.
 * The base row runs the slider, the buttons and the deal, while each kind supplies its limit, its
 * ResourceTrade and its texts. That trade is the shared record: the row displays it, the popup
 * asks about it, and Make books it. Booking announces a change of the account, which sets the
 * sliders back to zero with new limits.
 */
#include "city/resource_trades.h"

#include "app/hint.h"
#include "app/popup_manager.h"
#include "app/price_text.h"
#include "city/city_bus.h"
#include "city/city_ui.h"
#include "core/account.h"
#include "core/purse.h"
#include "core/save_manager.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

REFLECTION_TYPE(ResourceRefinementItemDefinition, Definition, refinedResourceDefinition, requiredResourceDefinition,
                resourceRefinementCost, coinsRefinementCost)
REFLECTION_TYPE(ConfirmRefinePopup, QuestionPopup, resourceImage, refineImage, resourceLabel, refineLabel, goldLabel)
REFLECTION(ResourceTradeRow, Component, slider, refineButton, removeButton, addButton, maxButton)
REFLECTION_TYPE(ResourceRefinementItem, ResourceTradeRow, icon, resourceName, recipeLabel, costLabel, costs)
REFLECTION_TYPE(ResourceRefinementCoins, ResourceTradeRow, choices, choiceTemplate, coinsToAdquireLabel)

static std::string Picture(const ResourceDefinition& resource) {
    return "<sprite name=" + resource.image.Name() + "> ";
}

void ConfirmRefinePopup::Setup(const ResourceTrade& trade) {
    resourceImage->sprite = trade.removed->image;
    resourceLabel->text = NumberText(trade.removedAmount);
    // Gold has its own line when it is paid. In a sale the movement is positive and appears as the
    // result below.
    goldLabel->GetObject().SetActive(trade.goldMovement < 0);
    goldLabel->text = "<sprite name=coin> " + NumberText(trade.goldMovement);
    refineImage->sprite = trade.added ? trade.added->image : SpriteRef("coin");
    // Gold from a sale is shown as a whole number here, though Make books the exact amount.
    refineLabel->text = NumberText(trade.added ? trade.addedAmount : std::nearbyint(trade.goldMovement));
}

// ---- What both kinds of rows do

void ResourceTradeRow::Awake() {
    slider->OnChanged.Add(this, &ResourceTradeRow::OnSliderChanged);
    refineButton->OnClick.Add(this, &ResourceTradeRow::AskForDeal);
    removeButton->OnClick.Add(this, [this] { ChangeBy(-1); });
    addButton->OnClick.Add(this, [this] { ChangeBy(1); });
    maxButton->OnClick.Add(this, [this] { slider->SetValue(slider->Max()); });
    // Any change of the account can move the limit, so the slider starts again from zero.
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &ResourceTradeRow::ResetSlider);
}

// The slider holds a float, while trades are made in whole pieces.
int ResourceTradeRow::Amount() const { return Round(slider->Value()); }
void ResourceTradeRow::ChangeBy(float step) { slider->SetValue(slider->Value() + step); }

void ResourceTradeRow::ResetSlider() {
    slider->SetMax(GetMaxRefinementAmount());
    // Set silently, as Refresh follows anyway and updates the row once.
    slider->SetValueSilently(0);
    Refresh();
}

void ResourceTradeRow::Refresh() {
    bool hasAny = slider->Max() > 0;
    // The reason is worked out just when not even one piece can be traded.
    LocalizedText none = hasAny ? LocalizedText() : WhyNone();
    for (auto& button : {removeButton, addButton, maxButton}) LockWith(*button, none);
    LockWith(*slider, none);
    // Three cases: nothing can be traded, and the button gives that reason; something can but the
    // slider is at 0, and it asks for a choice; otherwise it is free.
    LockWith(*refineButton, hasAny && Amount() == 0 ? LocalizedText{"City", "mill_choose"} : none);
    ShowNumbers();
}

void ResourceTradeRow::AskForDeal() {
    int amount = Amount();
    // Fixed here and kept by the handler, so what is booked is what the popup showed.
    auto trade = TradeOf(amount);
    auto* popup = PopupManager::Instance()->OpenPopup<ConfirmRefinePopup>("ConfirmRefinePopup");
    popup->Setup(trade);
    popup->OnConfirmedClicked.Add(this, [this, amount, trade] { // the slider may have been reset since
        // The limit may have fallen while the popup was open. If 5 were asked for and 3 are
        // possible now, nothing is booked.
        if (amount <= Round(slider->Max())) Make(trade);
    });
}

void ResourceTradeRow::Make(const ResourceTrade& trade) {
    auto& account = Account();
    // A sale adds no resource, only gold.
    if (trade.added) account.resources.Add(*trade.added, trade.addedAmount);
    account.resources.Remove(*trade.removed, trade.removedAmount);
    // Gold never ends below zero, even if the movement is larger than what is there.
    account.Gold = std::max(0.f, account.Gold + trade.goldMovement);
    Game().saveManager->SaveGameState();
    // This row hears the event too and resets its slider, so the lines after it must use the trade
    // and not the slider.
    CityBus().Dispatch(OnStateModificatedEvent());
    OnTradeResource.Raise(trade, *refineButton->GetObject().GetRect());
}

// ---- One resource into another

void ResourceRefinementItem::Setup(Shared<ResourceRefinementItemDefinition> newDefinition) {
    definition = std::move(newDefinition);
    auto& made = *definition->refinedResourceDefinition;
    icon->sprite = made.image;
    LocalizedLabel::Show(*resourceName, made.resourceName);
    // With costs of 5 and 20 it reads: 1 = 5 of the required resource + 20 coins.
    recipeLabel->text = "1 =  <color=PaperNumber>" + std::to_string(definition->resourceRefinementCost) + "</color> " +
                        Picture(*definition->requiredResourceDefinition) + " <color=PaperNumber>+ " +
                        std::to_string(definition->coinsRefinementCost) + "</color> <sprite name=coin>";
    // Has to follow the definition, from which the limit and the numbers are taken.
    ResetSlider();
}

float ResourceRefinementItem::GetMaxRefinementAmount() const {
    float byGold = Account().Gold / float(definition->coinsRefinementCost);
    float byResource =
        definition->requiredResourceDefinition->GameStateAmount() / float(definition->resourceRefinementCost);
    // Both are rounded to the nearest whole, and the scarcer one decides. With 9 of the resource
    // at 5 each, 1.8 becomes 2; with 70 gold at 20 each, 3.5 becomes 4; so 2 can be made.
    return std::min(std::nearbyint(byGold), std::nearbyint(byResource));
}

// The most that can be made is rounded, so that the last one may cost a little less than it should.
ResourceTrade ResourceRefinementItem::TradeOf(int amount) const {
    auto& required = *definition->requiredResourceDefinition;
    // Both costs are capped by what is there. In that example 2 pieces should take 10 of the
    // resource but take the 9 that exist, and 40 gold. Gold is negative because it is paid.
    return {&required, std::min(float(amount * definition->resourceRefinementCost), required.GameStateAmount()),
            definition->refinedResourceDefinition.get(), float(amount),
            -std::min(float(amount * definition->coinsRefinementCost), Account().Gold)};
}

void ResourceRefinementItem::ShowNumbers() {
    auto trade = TradeOf(Amount());
    costs->SetActive(Amount() > 0);
    // The removed amount is positive and gets its minus here; the gold movement brings its own.
    costLabel->text = Picture(*trade.removed) + "-" + NumberText(trade.removedAmount) + "  <sprite name=coin> " +
                      NumberText(trade.goldMovement) + "  <color=Honey><sprite name=icon:play-button></color> " +
                      Picture(*trade.added) + "<color=Healing>+" + NumberText(trade.addedAmount) + "</color>";
}

LocalizedText ResourceRefinementItem::WhyNone() const {
    // The price of a single piece, since this is asked when not even one can be made.
    Price one{float(definition->coinsRefinementCost),
              {{definition->requiredResourceDefinition, float(definition->resourceRefinementCost)}}};
    return WhatIsShort(one, Purse::OfAccount());
}

// ---- A resource for gold

void ResourceRefinementCoins::Awake() {
    ResourceTradeRow::Awake();
    for (auto& resource : CityUI::ShownResources()) {
        auto* choice = choiceTemplate.Instantiate(&choices->GetObject());
        choice->Find("Icon")->Need<Image>().sprite = resource->image;
        auto* toggle = choice->Get<Toggle>();
        toggle->SetGroup(choices.Get());
        // Picking one toggle of the group can switch another off, so the message for off is
        // ignored. The handler keeps its own hold on the resource.
        toggle->OnChanged.Add(this, [this, resource](bool on) {
            if (on) Select(resource);
        });
        // Chooses the first resource, by way of the handler, which must therefore be added before.
        // Select fills the field, so later toggles stay off.
        if (!selected) toggle->SetOn(true);
    }
}

void ResourceRefinementCoins::Select(const Shared<ResourceDefinition>& resource) {
    // Choosing the same resource again keeps the amount on the slider.
    if (selected == resource) return;
    selected = resource;
    ResetSlider();
}

ResourceTrade ResourceRefinementCoins::TradeOf(int amount) const {
    // A missing added resource is what marks a sale. At a sellValue of 2.5, 4 pieces bring 10
    // gold, positive because it is earned.
    return {selected.get(), float(amount), nullptr, 0, float(amount) * selected->sellValue};
}

void ResourceRefinementCoins::ShowNumbers() {
    // Needs a chosen resource even at an amount of 0, since the text is built while the label is
    // hidden.
    auto trade = TradeOf(Amount());
    coinsToAdquireLabel->GetObject().SetActive(Amount() > 0);
    coinsToAdquireLabel->text = "<color=PaperText>-" + NumberText(trade.removedAmount) + "</color> " +
                                Picture(*trade.removed) + "\n+" + NumberText(trade.goldMovement) +
                                " <sprite name=coin>";
}
