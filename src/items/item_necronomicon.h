// The views that show, on a card and in its preview, which captured enemy a soul item holds.
#pragma once

#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/object.h"
#include "engine/text/texts.h"

class EnemyAIBase;
class Image;
class Item;
class ItemPreviewPopup;
class Label;

// What a soul item remembers, as far as it is shown.
struct TrappedMonsterMetadata {
    std::string MonsterID, ZoneID;

    REFLECTED(TrappedMonsterMetadata)
};

// Writes the captured enemy over an item's name, description and picture.
class CapturedSoulView : public Component {
public:
    REFLECTED(CapturedSoulView)

protected:
    void Show(const Item& shownItem);
    Shared<EnemyAIBase> enemy; // none until an item with a soul is shown

    LocalizedText localizedName, localizedDescription; // {0}: the enemy
    Ref<Label> itemName, itemDescription;
    Ref<Image> itemIcon, portrait;
    SpriteRef commonIcon, uncommonIcon, legendaryIcon;
};

class ItemNecronomicon : public CapturedSoulView {
public:
    REFLECTED_TYPE(ItemNecronomicon)

    const Shared<EnemyAIBase>& TrappedMonsterData() const { return enemy; }
    std::string ItemSoulName() const;

protected:
    void Awake() override;
    void Start() override;

private:
    void OnItemChanged();

    Ref<Item> item;
    std::string itemPreviewPopup; // of its own
};

class ItemPreviewNecronomicon : public CapturedSoulView {
public:
    REFLECTED_TYPE(ItemPreviewNecronomicon)

    const Shared<EnemyAIBase>& CapturedMonsterData() const { return enemy; }

protected:
    void Awake() override;

private:
    void OnSetup(Item* shownItem) { Show(*shownItem); }
};
