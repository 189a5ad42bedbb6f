/*
 * Lets the player dress a class and writes the choice straight into the account's saved looks.
 * Open sets the class, the kind of look and the way back before the panel appears; opening then
 * loads the figure and the first tab. Tiles call Choose or ChooseStyle, which lead to Wear and on
 * to UpdateSkin, where the look is saved, announced and put on the figure. That announcement comes
 * back to UpdateView, which redraws tiles and dots.
 */
#include "city/stylist_ui.h"

#include "app/popup_manager.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/shrine.h"
#include "city/stylist_item_ui.h"
#include "city/ui_bottom_menu_bar.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/face.h"
#include "core/save_manager.h"
#include "cosmetics/character_skin_variation.h"
#include "cosmetics/player_skin_item_manager.h"
#include "cosmetics/player_view_loader.h"
#include "cosmetics/styles_purchase_popup.h"
#include "cosmetics/stylist_rotation_input.h"
#include "engine/draw/particle_system.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "engine/ui/button.h"
#include "engine/ui/recycling_list.h"

REFLECTION_TYPE(StylistUI, CityFeatureUI, closeButton, randomButton, tabs, items, hero, sparks, stylistRotationInput)

namespace {

struct Tab {
    SkinItemCategory category;
    const char *icon, *title;
};
// The order here is also that of the tab buttons, and selectedTabIndex points into it. Awake and
// ShowNews walk the same table.
constexpr Tab allTabs[] = {{SkinItemCategory::Headgear, "icon:billed-cap", "stylist_head"},
                           {SkinItemCategory::Body, "icon:semi-closed-eye", "stylist_eyes"},
                           {SkinItemCategory::Face_Accesory, "icon:mustache", "stylist_face"},
                           {SkinItemCategory::Body_Color, "icon:paint-bucket", "stylist_color"}};

bool HasNews(const ClassScriptable& playerClass, SkinItemCategory category) {
    return std::ranges::any_of(PlayerSkinItemManager::Instance()->GetSkinsForClass(playerClass, category),
                               [](auto* skin) { return StylistUI::IsNew(*skin); });
}

} // namespace

bool StylistUI::IsNew(const SkinItem& skin) {
    auto& seen = Account().seenStylistIDs;
    // Skins unlocked by default never count as new, or a fresh account would have dots for things
    // nobody won.
    return skin.IsOwned() && !skin.unlockedByDefault && std::ranges::find(seen, skin.itemID) == seen.end();
}

bool StylistUI::ShouldStylistShowNewItemsNotificationForClass(const ClassScriptable& playerClass) {
    return std::ranges::any_of(allTabs, [&](auto& tab) { return HasNews(playerClass, tab.category); });
}

// ---- Coming and going

void StylistUI::Open(const std::string& className, bool isArena) {
    auto& city = CityManager::Instance()->UI();
    auto feature = Definitions::Find<CityFeatureDefinition>("CityFeatures/Stylist");
    auto& panel = *city.TryGetFeaturePanel(*feature);
    // If the stylist is already open, going on would record it as its own origin, and closing
    // would lead back to itself.
    if (panel.Focused()) return;
    auto& stylist = panel.Need<StylistUI>();
    stylist.classType = Game().GetDeravClass(className);
    stylist.isArena = isArena;
    // Has to be read before the panel opens, while the previous feature is still the current one.
    stylist.cameFrom = city.CurrentOpenFeature();
    city.OpenCityFeaturePanel(*feature);
}

void StylistUI::ClosePanel() {
    // Needs cameFrom, which Open sets, so the panel should be entered that way.
    if (FeaturePanel().Focused()) CityManager::Instance()->UI().OpenCityFeaturePanel(*cameFrom);
}

void StylistUI::Awake() {
    CityFeatureUI::Awake();
    closeButton->OnClick.Add(this, &StylistUI::ClosePanel);
    randomButton->OnClick.Add(this, &StylistUI::PickRandomStyle);
    for (auto& tab : allTabs) tabs->CreateNewFeatureButton(SpriteRef(tab.icon), {"City", tab.title}, false);
    tabs->OnButtonSelected.Add(this, &StylistUI::ShowTab);
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &StylistUI::UpdateView);
}

void StylistUI::OnPanelOpenedHandler() {
    CityFeatureUI::OnPanelOpenedHandler();
    // The class may differ from the last visit. The figure is loaded first because the rotation
    // input needs its character view.
    hero->LoadView(std::string(NameOf(classType->Class)), CurrentHeroSkins());
    stylistRotationInput->Setup(*hero->CharacterView());
    tabs->ShowSelected(*tabs->AllMenuButtons().front());
    ShowTab(0);
}

// ---- What there is to wear

SkinItemCategory StylistUI::Category() const { return allTabs[selectedTabIndex].category; }

PlayerDeravSkinSelection& StylistUI::CurrentHeroSkins() const {
    auto& looks = Account().CosmeticsState;
    // Returns a reference into the account, so writing to it changes the saved look directly;
    // SaveGameState must follow to keep it.
    auto& ofKind = isArena ? looks.ArenaCosmeticsByClassTypeMap : looks.ShrineCosmeticsByClassTypeMap;
    return ofKind[std::string(NameOf(classType->Class))];
}

const SkinItem* StylistUI::Worn() const {
    return PlayerSkinItemManager::Instance()->GetWornSkin(CurrentHeroSkins(), Category(), classType.get());
}

void StylistUI::ShowTab(int index) {
    selectedTabIndex = index;
    // Refresh fills the tiles again without a new call to Show, so this asks for the worn skin and
    // its style each time instead of capturing them. Categories without styles have no style
    // member and pass 0.
    items->Show(SkinsOnShow(), [this](Object& tile, const SkinItem* skin) {
        auto style = LookPart::Of(skin->category).style;
        tile.Need<StylistItemUI>().Setup(*skin, skin == Worn(), style ? CurrentHeroSkins().*style : 0);
    });
    ScrollToNewOrWorn();
    ShowNews();
}

std::vector<const SkinItem*> StylistUI::SkinsOnShow() const {
    auto skins = PlayerSkinItemManager::Instance()->GetSkinsForClass(*classType, Category(), true);
    // Sorts downwards by the pair: a default skin of any rarity comes before all won ones, and
    // among those rarity 3 comes before rarity 1. Equal ones keep the catalogue's order.
    std::ranges::stable_sort(skins, std::greater(),
                             [](auto* skin) { return std::pair(skin->unlockedByDefault, skin->rarity); });
    return skins;
}

void StylistUI::UpdateView() {
    // The event also arrives while the panel is closed; opening it fills everything anew. There is
    // no scrolling here, so the list stays where the player left it.
    if (!FeaturePanel().Focused()) return;
    items->Refresh();
    ShowNews();
}

void StylistUI::ShowNews() {
    for (size_t i = 0; i < std::size(allTabs); i++)
        tabs->AllMenuButtons()[i]->ShowNews(HasNews(*classType, allTabs[i].category));
}

// What the tab's dot speaks of, or else what is worn, stands in the second row, so that its neighbours are seen too.
void StylistUI::ScrollToNewOrWorn() {
    auto skins = SkinsOnShow();
    auto shown = std::ranges::find_if(skins, [](auto* skin) { return IsNew(*skin); });
    if (shown == skins.end()) shown = std::ranges::find(skins, Worn());
    auto& view = items->Need<ScrollView>();
    float room = view.Content()->Size().y - view.Viewport().Size().y;
    // Whole rows above the one before the target: with 4 columns, index 9 is in row 2 and gives 1,
    // while index 3 is in row 0 and is held at 0.
    int row = std::max(int(shown - skins.begin()) / items->columns - 1, 0);
    bool scrolls = shown != skins.end() && room > 0;
    float way = float(row) * (items->cellSize.y + items->spacing.y);
    // 1 is the top and 0 the bottom: 120 to go out of a room of 400 gives 0.7, and anything past
    // the end stops at 0. If nothing was found or everything fits, the list stays at the top.
    view.SetVerticalPosition(scrolls ? std::max(1 - way / room, 0.f) : 1);
}

// ---- Dressing

void StylistUI::MarkAsSeen(const SkinItem& skin) {
    // Leaves early for skins already seen, sparing a save and an event on every further click.
    if (!IsNew(skin)) return;
    Account().seenStylistIDs.push_back(skin.itemID);
    Game().saveManager->SaveGameState();
    CityBus().Dispatch(OnAnyNotSeenStylistItemClickedEvent());
    UpdateView();
}

void StylistUI::Choose(const SkinItem& skin) {
    MarkAsSeen(skin);
    // Wearing the same skin again would set its style back to 0, so a click on the worn one only
    // marks it as seen.
    if (CurrentHeroSkins().*LookPart::Of(skin.category).id != skin.itemID) Wear(skin, 0);
}

void StylistUI::ChooseStyle(const SkinItem& skin, int style) {
    if (skin.IsStyleOwned(style) && CurrentHeroSkins().*LookPart::Of(skin.category).style != style)
        return Wear(skin, style);
    auto* popup = PopupManager::Instance()->OpenPopup<StylesPurchasePopup>("StylesPurchasePopup");
    popup->Setup(skin, style);
    // A style picked in the popup takes the same path through Wear as one that is already owned.
    popup->OnStyleChanged.Add(this, &StylistUI::Wear);
}

void StylistUI::Wear(const SkinItem& skin, int style) {
    auto& look = CurrentHeroSkins();
    auto part = LookPart::Of(skin.category);
    look.*part.id = skin.itemID;
    if (part.style) look.*part.style = style;
    UpdateSkin();
}

void StylistUI::PickRandomStyle() {
    auto& catalogue = *PlayerSkinItemManager::Instance();
    auto& look = CurrentHeroSkins();
    // Replaces the whole look at once; the styles are drawn afterwards because they depend on
    // which skins came up.
    look = catalogue.GetRandomSkinSelectionByClass(*classType);
    for (auto category : {SkinItemCategory::Headgear, SkinItemCategory::Face_Accesory}) {
        auto part = LookPart::Of(category);
        auto* state = Account().unlockedSkinDictonary.Find(look.*part.id);
        // Draws only among unlocked styles. Without such a record, the style that came with the
        // random selection stays.
        if (!state || state->styleIndexUnlocks.empty()) continue;
        look.*part.style = Chance::Of(state->styleIndexUnlocks);
    }
    // Whatever is put on is in full view, so its dot goes as well.
    for (auto& tab : allTabs)
        if (auto* skin = catalogue.GetWornSkin(look, tab.category, classType.get())) MarkAsSeen(*skin);
    UpdateSkin();
}

void StylistUI::UpdateSkin() {
    auto& look = CurrentHeroSkins();
    // The hero waiting at the shrine carries its own copy of the look from when it was made, so it
    // has to be told. The arena look does not concern it.
    if (!isArena) CityManager::Instance()->Shrine().UpdateCurrentHeroSkins(look);
    Game().saveManager->SaveGameState();
    CityBus().Dispatch(OnStateModificatedEvent());
    CharacterSkinVariation::Dress(*hero->CharacterView(), NameOf(classType->Class), look);
    // Otherwise the earlier task would calm the face too soon: after a second change 1 second in,
    // its 1.2 seconds would end just 0.2 seconds later.
    StopTask(rejoicing);
    rejoicing = StartTask(Rejoice());
}

// Somebody is pleased with new clothes.
Task<> StylistUI::Rejoice() {
    Ref<Face> face = hero->CharacterView()->GetInChildren<Face>();
    sparks->Play();
    // Brings a running punch to its end first, so that the scale read below is the resting one and
    // quick changes do not add up.
    Tween::CompleteAll(hero);
    Tween::PunchScale(hero, vec2(0.08f, -0.1f) * vec2(hero->GetTransform().LocalScale()), 0.4f, 5);
    face->mood = Mood::Happy;
    face->Changed();
    co_await Seconds(1.2f);
    if (!face) co_return; // somebody else stands there by now
    face->mood = Mood::Calm;
    face->Changed();
}
