// The rows of the mill: an amount is chosen, looked at, and traded once the player agrees.
#pragma once

#include "app/question_popup.h"
#include "core/resource_definition.h"

class Image;
class Slider;
class ToggleGroup;

// What a deal takes and gives. Without a resource that side is gold alone.
struct ResourceTrade {
    const ResourceDefinition* removed = nullptr;
    float removedAmount = 0;
    const ResourceDefinition* added = nullptr;
    float addedAmount = 0;
    float goldMovement = 0;
};

// A resource that is made of another one.
class ResourceRefinementItemDefinition : public Definition {
public:
    REFLECTED_TYPE(ResourceRefinementItemDefinition)

    Shared<ResourceDefinition> refinedResourceDefinition, requiredResourceDefinition;
    int resourceRefinementCost = 1, coinsRefinementCost = 1; // for one
};

class ConfirmRefinePopup : public QuestionPopup {
public:
    REFLECTED_TYPE(ConfirmRefinePopup)

    void Setup(const ResourceTrade& trade);

private:
    Ref<Image> resourceImage, refineImage;
    Ref<Label> resourceLabel, refineLabel, goldLabel;
};

class ResourceTradeRow : public Component {
public:
    REFLECTED(ResourceTradeRow)

    Event<const ResourceTrade&, const RectTransform&> OnTradeResource; // done; with the place that it came from

    void ResetSlider(); // to what can be traded now

protected:
    void Awake() override;
    int Amount() const; // chosen
    virtual float GetMaxRefinementAmount() const = 0;
    virtual ResourceTrade TradeOf(int amount) const = 0;
    virtual void ShowNumbers() = 0;
    virtual LocalizedText WhyNone() const = 0; // what is missing for a single one

private:
    void OnSliderChanged(float) { Refresh(); }
    void Refresh();
    void ChangeBy(float step);
    void AskForDeal();
    void Make(const ResourceTrade& trade);

    Ref<Slider> slider;
    Ref<Button> refineButton, removeButton, addButton, maxButton;
};

class ResourceRefinementItem : public ResourceTradeRow {
public:
    REFLECTED_TYPE(ResourceRefinementItem)

    void Setup(Shared<ResourceRefinementItemDefinition> definition);

protected:
    float GetMaxRefinementAmount() const override;
    ResourceTrade TradeOf(int amount) const override;
    void ShowNumbers() override;
    LocalizedText WhyNone() const override;

private:
    Ref<Image> icon;
    Ref<Label> resourceName, recipeLabel, costLabel;
    Ref<Object> costs; // of what is chosen
    Shared<ResourceRefinementItemDefinition> definition;
};

// Sells one of several resources for gold.
class ResourceRefinementCoins : public ResourceTradeRow {
public:
    REFLECTED_TYPE(ResourceRefinementCoins)

protected:
    void Awake() override;
    float GetMaxRefinementAmount() const override { return selected->GameStateAmount(); }
    ResourceTrade TradeOf(int amount) const override;
    void ShowNumbers() override;
    LocalizedText WhyNone() const override { return {"City", "mill_none"}; }

private:
    void Select(const Shared<ResourceDefinition>& resource);

    Ref<ToggleGroup> choices;
    TemplateRef choiceTemplate;
    Ref<Label> coinsToAdquireLabel;
    Shared<ResourceDefinition> selected;
};
