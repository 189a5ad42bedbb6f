// The page of a card: itself, what it becomes when it is improved, and where it is found.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class Item;
class ItemScriptable;
class Label;
class RecyclingList;

class BestiaryItemExtraInfoPanel : public Component {
public:
    REFLECTED_TYPE(BestiaryItemExtraInfoPanel)

    void Open(const Shared<ItemScriptable>& itemScriptable);

protected:
    void Awake() override;

private:
    static void ShowCard(const Shared<ItemScriptable>& item, Object& container); // none: an empty place
    void PopulateItemDropTable(const ItemScriptable& item);

    Ref<Button> backButton;
    Ref<Label> itemTitle, itemDescription;
    Ref<Object> itemContainer, itemUpgradeContainer, noUpgradeView, noDropTableView;
    Ref<RecyclingList> dropTable;
};
