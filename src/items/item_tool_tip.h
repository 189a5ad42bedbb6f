// What an item does, in words: a block for each of its actions, a line for each effect of those.
#pragma once

#include "engine/text/texts.h"
#include "engine/ui/pointer.h"
#include "items/item_detail_widgets.h"

class Button;
class Character;
class CharacterStats;
class Image;
class Item;
class ItemAction;
class ItemPassive;
class Label;

// A line of text. While it is pressed, whoever listens explains its numbers.
class ItemToolTipAction : public Component, public Pressable {
public:
    REFLECTED_TYPE(ItemToolTipAction)

    // Of the icon set; without a name the line has none.
    struct Picture {
        std::string_view name, color;
    };

    Event<const EfficencyFormulaData&, bool> OnInfoView;

    void Setup(const std::string& text, const EfficencyFormulaData& data, const Picture& picture);

    bool Explains() const { return efficencyData.Explains(); }
    void HideMark() { infoMark->SetActive(false); } // where nobody explains

    void OnPointerDown(PointerEvent&) override { OnInfoView.Raise(efficencyData, true); }
    void OnPointerUp(PointerEvent&) override { OnInfoView.Raise(efficencyData, false); }

private:
    EfficencyFormulaData efficencyData;
    Ref<Label> descriptionLabel;
    Ref<Image> icon;
    Ref<Object> infoMark; // tells that there is something to explain
};

// The lines of one action, in the order in which it takes effect for the reader: damage, statuses, custom
// effects, healing, shield. Numbers are those that it would have now.
class ItemToolTipActionContainer : public Component {
public:
    REFLECTED_TYPE(ItemToolTipActionContainer)

    Event<const EfficencyFormulaData&, bool> OnViewInfo; // a line was pressed, or let go

    // Outside battles there is no host, and there may be no stats.
    void Setup(const ItemAction& action, Character* host, const CharacterStats* hostStats,
               const ItemScriptable& itemInfo);
    void ShowUses(const Item& card); // how often it can be used, if there is a limit

private:
    void AddLine(const std::string& text, const ItemToolTipAction::Picture& picture = {},
                 const EfficencyFormulaData& data = {});
    void ShowReceivers(const ItemAction& action, bool byFoe);
    std::string DamageText(const ItemAction& action, Character* host, const CharacterStats* hostStats) const;
    // " (+2)" for each colour that strengthens it.
    template <class Stat> std::string BonusLabels(const Stat& stat, bool alsoWhite) const;
    void InfoView(const EfficencyFormulaData& data, bool active) { OnViewInfo.Raise(data, active); }

    LocalizedText LocalizedDamageDescription, LocalizedHealDescription, LocalizedShieldDescription,
        localizedIgnoreShieldLabel, localizedChallengeLabel;
    std::string redEnergyColor, greenEnergyColor, blueEnergyColor, whiteEnergyColor, numberColor,
        pierceColor; // of the palette
    TemplateRef itemActionTemplate;
    Ref<Object> aoeEnemy, aoeAlly; // shown when it hits all of them
    Ref<Object> ofFoe;             // shown when it is a foe's, for one of them
    Ref<Object> lines;
};

// The line of a passive.
class ItemToolTipPassiveAction : public Component {
public:
    REFLECTED_TYPE(ItemToolTipPassiveAction)

    virtual void Setup(const std::shared_ptr<ItemPassive>& itemPassive);

protected:
    std::shared_ptr<ItemPassive> passive;

private:
    Ref<Label> descriptionLabel;
};

// The same for one that summons an ally, with a button that tells about the ally.
class ItemToolTipPassiveActionAlly : public ItemToolTipPassiveAction {
public:
    REFLECTED_TYPE(ItemToolTipPassiveActionAlly)

    void Setup(const std::shared_ptr<ItemPassive>& itemPassive) override;

private:
    Ref<Button> allyInfoButton;
};

// What a short tap on a card shows: its name, its uses this turn and what it does.
class ItemToolTip : public Component {
public:
    REFLECTED_TYPE(ItemToolTip)

    static void OpenFor(Item& card);
    // As the perks and statuses of its user rewrite it.
    static ItemAction AsUsed(const ItemAction& written, Character* host, const CharacterStats* hostStats);

    // A block for each action or, where there is none, for each passive, with a plus between two. Answers the
    // blocks of actions.
    static std::vector<ItemToolTipActionContainer*> AddBlocks(Object& parent, const Item& card, Character* host,
                                                              const CharacterStats* hostStats);

private:
    void Fill(const Item& card);

    Ref<Label> ItemNameLabel, itemUsesLabel, statusLabel;
    Ref<Object> lines, more;
};
