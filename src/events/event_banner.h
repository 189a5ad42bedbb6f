// Shows the picture of a map event: its scenery, the hero, and whoever is met there.
#pragma once

#include "engine/object.h"

class MapEventAsset;

// Stands beside a RawImage.
class EventBanner : public Component {
public:
    REFLECTED_TYPE(EventBanner)

    void Show(const MapEventAsset& event);

protected:
    void Awake() override;
    void OnDestroy() override;

private:
    void Paint(const TemplateRef& banner);

    TemplateRef scenery; // of a dialog that always shows the same
    Ref<Object> painted;
};
