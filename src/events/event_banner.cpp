/*
 * Asks EventBannerCreator to photograph a banner template behind the hero's class and puts the
 * texture into the RawImage beside it. A dialog with fixed scenery gets this in Awake, others
 * through Show, which then places a guest or a bare picture in the painted scene. The scene is
 * kept in painted, so that OnDestroy unloads it only while it is still the current one.
 */
#include "events/event_banner.h"

#include "core/current_run.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/raw_image.h"
#include "events/map_event_asset.h"
#include "map/event_banner_creator.h"

REFLECTION_TYPE(EventBanner, Component, scenery)

void EventBanner::Awake() {
    if (scenery) Paint(scenery);
}

void EventBanner::Paint(const TemplateRef& banner) {
    auto* painter = EventBannerCreator::Instance();
    if (!painter || !banner) return;
    auto& heroClass = Hero().playerClass;
    Need<RawImage>().texture = painter->TakeScreenShot("DeravViews/CharactersBattleViews/" + heroClass, banner);
    painted = painter->Environment();
}

void EventBanner::Show(const MapEventAsset& event) {
    Paint(event.Banner);
    auto* place = painted ? painted->FindBelow("GuestContainer") : nullptr;
    if (!place) return;
    if (event.guest) event.guest.Instantiate(place);
    else if (event.guestPicture) {
        auto* figure = Object::Instantiate("Figures/Foe", place);
        figure->FindBelow("Picture")->Need<SpriteRenderer>().sprite = event.guestPicture;
    }
    // Comes last, so that the guest instantiated above gets the scene's layer too.
    place->SetLayerOfTree(painted->layer);
}

// By now another dialog may show its own.
void EventBanner::OnDestroy() {
    auto* painter = EventBannerCreator::Instance();
    if (painter && painted && painter->Environment() == painted.Get()) painter->Unload();
}
