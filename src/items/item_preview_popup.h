// Tells everything about an item: what it does line by line, what the words in there mean, and how the
// hero's energies strengthen it.
#pragma once

#include "app/base_pop_up.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class Character;
class CharacterStats;
class CustomInfo;
class EfficencyInfo;
class Item;
class ItemView;
class Label;
struct EfficencyFormulaData;

class ItemPreviewPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ItemPreviewPopup)

    Event<Item*> OnItemSetup;

    // Outside battles there is no host, and there may be no stats.
    void SetupItem(Item& item, Character* host, std::shared_ptr<const CharacterStats> hostStats);
    void SetStartPosition(vec3 position) { startPosition = position; } // of the card; the dialog closes towards it

    void Close() override;

private:
    void Fill(); // all that is written, in the language of the moment
    void ExplainWords();
    void AddInfo(const std::string& title, const std::string& text, const SpriteRef& picture);
    void OnPreviewFormula(const EfficencyFormulaData& data, bool active);
    void FitLists();

    Ref<Item> item;
    Ref<Character> host;
    std::shared_ptr<const CharacterStats> hostStats;
    vec3 startPosition{0};

    Ref<Object> panel;
    Ref<ItemView> card;
    Ref<Label> itemNameLabel, itemDescription;
    Ref<Object> linesArea, linesParent; // a window on the list of actions or passives
    Ref<Object> infoArea, statusInfoParent;
    Ref<EfficencyInfo> efficencyInfo;
    TemplateRef infoTemplate;
    SpriteRef pierceIconSprite;
    LocalizedText pierceArmorTitleKey, pierceArmorDescriptionKey;
    float maxHeightContainer = 600; // of the lines; longer lists scroll
};
