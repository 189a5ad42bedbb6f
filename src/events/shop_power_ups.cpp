// Perks for the shops of the map.
#include "core/current_run.h"
#include "events/shop_popup.h"
#include "map/map_tile.h"
#include "perks/powerups/power_up.h"

namespace {

// The first thing that the hero takes from each shop costs nothing.
class PickpocketPowerUp : public MapPowerUp {
    REFLECT_TYPE(PickpocketPowerUp, MapPowerUp, Order)

    void OnMapEventOptionSetup(OptionPopup& popup, MapTile& tile) const override {
        auto& robbed = Record().pickpocketShopsTileIndexes;
        if (auto* shop = dynamic_cast<ShopPopup*>(&popup))
            shop->firstIsFree = std::find(robbed.begin(), robbed.end(), tile.Index()) == robbed.end();
    }
};

class ShopDiscountPowerUp : public MapPowerUp {
    REFLECT_TYPE(ShopDiscountPowerUp, MapPowerUp, Order, discount)

    void OnMapEventOptionSetup(OptionPopup& popup, MapTile&) const override {
        if (auto* shop = dynamic_cast<ShopPopup*>(&popup)) shop->AnvilDiscount = discount / 100;
    }

    float discount = 100; // what the hero still pays, in percent
};

} // namespace
