/*
 * Builds the row of class buttons and shows the page of the chosen class. Opening the tab makes
 * the buttons anew from the manager's list, sorts them and selects the first; a tap on another
 * button takes the same path through SelectClass, which fills the page and moves the highlight.
 * The buttons work out their own news marks again on two events of the city's bus, so the marks
 * can change without a rebuild.
 */
#include "bestiary/bestiary_classes_tab_content.h"

#include "bestiary/bestiary_class_item.h"
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_manager.h"
#include "bestiary/discoveries.h"
#include "classes/class_scriptable.h"
#include "engine/ui/button.h"

REFLECTION_TYPE(BestiaryClassTabButton, Component, tabButton, classIcon, selectedView, lockedViewContainer,
                notificationIcon)
REFLECTION_TYPE(BestiaryClassesTabContent, BestiaryMainTab, classTabButtonsContainer, bestiaryClassItem)

void BestiaryClassTabButton::Setup(Shared<::ClassScriptable> heroClass) {
    ClassScriptable = std::move(heroClass);
    auto update = &BestiaryClassTabButton::UpdateNotificationIcon;
    CityBus().AddEventListener<OnBestiaryOpenMainTabRequestEvent>(this, update);
    CityBus().AddEventListener<OnBestiaryOpenedAnyClassTabEvent>(this, update);
    lockedViewContainer->SetActive(!ClassScriptable->IsUnlocked());
    classIcon->sprite = ClassScriptable->classSelectionIcon;
    UpdateNotificationIcon();
}

void BestiaryClassTabButton::UpdateNotificationIcon() {
    notificationIcon->SetActive(Discoveries::HasNews(*ClassScriptable));
}

bool BestiaryClassesTabContent::HasPendingChanges() {
    return std::ranges::any_of(BestiaryManager::Instance()->AllClassesInBestiaryData(),
                               [](auto& heroClass) { return Discoveries::HasNews(*heroClass); });
}

void BestiaryClassesTabContent::OpenTab() {
    BestiaryMainTab::OpenTab();
    PopulateAllClassTabButtons();
    // The buttons must stand before this, as SelectClass walks them to move the highlight. After
    // the sort the first one is an unlocked class, if there is one.
    SelectClass(AllClassTabButtons.front()->ClassScriptable);
}

void BestiaryClassesTabContent::PopulateAllClassTabButtons() {
    classTabButtonsContainer->DestroyChildren();
    AllClassTabButtons.clear();
    auto classes = BestiaryManager::Instance()->AllClassesInBestiaryData();
    // Pairs compare left to right and false comes before true: an unlocked class of order 5 stands
    // before a locked one of order 1.
    std::ranges::stable_sort(classes, {},
                             [](auto& each) { return std::pair(!each->IsUnlocked(), each->bestiaryOrder); });
    for (auto& heroClass : classes) {
        auto* object = Object::Instantiate("Bestiary/ClassButton", classTabButtonsContainer.Get());
        auto* button = object->Get<BestiaryClassTabButton>();
        button->Setup(heroClass);
        button->tabButton->OnClick.Add(this, [this, heroClass] {
            // A tap on the class already shown leaves its page as it is.
            if (heroClass != CurrentSelectedClass) SelectClass(heroClass);
        });
        AllClassTabButtons.push_back(button);
    }
}

void BestiaryClassesTabContent::SelectClass(const Shared<ClassScriptable>& heroClass) {
    CurrentSelectedClass = heroClass;
    bestiaryClassItem->Setup(heroClass);
    for (auto& button : AllClassTabButtons) button->ChangeSelectionView(button->ClassScriptable == heroClass);
}
