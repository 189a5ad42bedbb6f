/*
 * Gains of resources arrive as events on the city bus, and the container hands each one to the
 * widget of that resource, made at its first gain and reused later. The widget slides in, waits,
 * counts up or lets the gain fly in, and slides out. Two tweens carry this: `sliding` is the
 * motion itself, `show` the schedule that ends in leaving.
 */
#include "city/resource_widget.h"

#include "app/amount_counter.h"
#include "app/hint.h"
#include "app/price_text.h"
#include "city/city_bus.h"
#include "core/game_manager.h"
#include "core/resources_manager.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(ResourceWidget, Component, image, amount, content)
REFLECTION_TYPE(ResourcesUIContainer, Component, widgetTemplate, container)

Tween ResourceWidget::Slide(float x) {
    // A move still under way is stopped, or two tweens would pull the content to different places.
    // isOut changes when the move starts, so IsCounting is false as soon as the widget begins to
    // leave.
    sliding.Kill();
    isOut = x != hiddenX;
    return sliding = Tween::MoveLocalX(content, x, 0.2f);
}

void ResourceWidget::ShowResource(Shared<::ResourceDefinition> resource, float count) {
    // The schedule of an earlier gain may still have its slide-out ahead, which would take the
    // widget away in the middle of this one.
    show.Kill();
    ResourceDefinition = std::move(resource);
    image->sprite = ResourceDefinition->image;
    image->color = ResourceDefinition->imageTint;
    amount->Show(count);
}

void ResourceWidget::ForceSlideIn(Shared<::ResourceDefinition> resource, float count) {
    ShowResource(std::move(resource), count);
    SlideIn();
}

// Needs a resource shown before, as the particle is read from it. The schedule in `show` is left
// alone.
void ResourceWidget::TakeIn(const RectTransform& start, float from, float gain) {
    amount->Show(from);
    amount->Receive(ResourceDefinition->mapTileParticle, start, gain);
}

void ResourceWidget::AddResourcesToWidget(Shared<::ResourceDefinition> resource, float from, bool animateText,
                                          float countToAdd, RectTransform* start) {
    ShowResource(std::move(resource), from);
    SlideIn();
    auto sequence = Sequence(this).Wait(0.7f);
    if (start) {
        // The place is held as a Ref because it may be gone after the wait; then the widget just
        // leaves.
        sequence.Call(this, [this, countToAdd, start = Ref<RectTransform>(start)] {
            auto leave = [this] { show = Sequence(this).Wait(0.7f).Call(this, [this] { SlideOut(); }); };
            if (start) amount->Receive(ResourceDefinition->mapTileParticle, *start, countToAdd, leave);
            else leave();
        });
    } else {
        // From 10 with 5 gained, it counts to 15 within one second, starting at 0.7 s, and leaves
        // at 2.7 s.
        if (animateText) sequence.Call(this, [this, to = from + countToAdd] { amount->CountTo(to, 1); });
        sequence.Wait(2).Call(this, [this] { SlideOut(); });
    }
    show = sequence;
}

void ResourceWidget::OnPointerClick(PointerEvent&) {
    if (ResourceDefinition) Hint::Say(*content, WhereFrom(*ResourceDefinition));
}

void ResourcesUIContainer::Start() { CityBus().AddEventListener(this, &ResourcesUIContainer::OnResourcesAdded); }

bool ResourcesUIContainer::IsCounting(const ResourceDefinition& resource) const {
    auto widget = widgetsMap.find(resource.name);
    return widget != widgetsMap.end() && widget->second && widget->second->IsOut();
}

void ResourcesUIContainer::OnResourcesAdded(const OnResourcesAddedUIEvent& event) {
    auto& widget = widgetsMap[event.Resource->name];
    // The lookup above leaves an empty entry for a new name, which is filled here.
    if (!widget) widget = widgetTemplate.Instantiate<ResourceWidget>(container.Get());
    widget->AddResourcesToWidget(ResourcesManager::Instance()->GetResources(event.Resource->name), event.From, true,
                                 event.Count, event.StartPosRT ? event.StartPosRT->GetRect() : nullptr);
}
