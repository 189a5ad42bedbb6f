// Paints the pictures of map events: the hero, as he is dressed now, in the event's scenery.
//
// A scenery is a template in units of the picture, 1024 x 560 around its middle. Where it has a child
// "CharacterContainer", the hero stands there, one unit wide before the child's own scale. In "Reflection" his
// double makes merry.
#pragma once

#include "engine/scenes.h"

class Camera;
class Texture;

class EventBannerCreator : public Component, public Single<EventBannerCreator> {
public:
    REFLECTED_TYPE(EventBannerCreator)

    // For a RawImage; it goes on moving until it is unloaded. The character is a template's path.
    std::shared_ptr<Texture> TakeScreenShot(const std::string& characterToInstantiate, const TemplateRef& environment);
    void Unload();
    Object* Environment() const { return environment.Get(); } // the scenery on show, or none

protected:
    void Awake() override;

private:
    void InstantiateEnvironment(const std::string& characterToInstantiate, const TemplateRef& environment);

    Ref<Camera> eventBannerCamera;
    std::shared_ptr<Texture> rt;
    Ref<Object> environment;
};
