// How much there is of a resource: slides in from the left edge, takes what is gained, and slides out again.
#pragma once

#include "core/game_events.h"
#include "core/resource_definition.h"
#include "engine/motion/tween.h"
#include "engine/scenes.h"
#include "engine/ui/pointer.h"

class AmountCounter;
class Image;

class ResourceWidget : public Component, public Clickable {
public:
    REFLECTED_TYPE(ResourceWidget)

    static constexpr float hiddenX = -500; // and 0 where it is shown

    Shared<::ResourceDefinition> ResourceDefinition; // the one shown

    void ForceSlideIn(Shared<::ResourceDefinition> resource, float amount); // and stays
    // Comes with `from`, counts up, and goes. The gain flies from start, if there is one.
    void AddResourcesToWidget(Shared<::ResourceDefinition> resource, float from, bool animateText, float countToAdd,
                              RectTransform* start = nullptr);
    void TakeIn(const RectTransform& start, float from, float gain); // while it is shown
    Tween SlideIn() { return Slide(0); }
    Tween SlideOut() { return Slide(hiddenX); }
    bool IsOut() const { return isOut; }

private:
    void OnPointerClick(PointerEvent&) override; // tells where it comes from
    Tween Slide(float x);
    void ShowResource(Shared<::ResourceDefinition> resource, float amount);

    Ref<Image> image;
    Ref<AmountCounter> amount;
    Ref<Object> content; // what slides
    Tween sliding, show;
    bool isOut = false;
};

// Over the run map: a counter for each resource that is gained, as long as it grows.
class ResourcesUIContainer : public Component, public Single<ResourcesUIContainer> {
public:
    REFLECTED_TYPE(ResourcesUIContainer)

    bool IsCounting(const ResourceDefinition& resource) const;

protected:
    void Awake() override { ClaimInstance(this); }
    void Start() override;

private:
    void OnResourcesAdded(const OnResourcesAddedUIEvent& event);

    TemplateRef widgetTemplate;
    Ref<Object> container;
    std::map<std::string, Ref<ResourceWidget>> widgetsMap; // by the names of the resources
};
