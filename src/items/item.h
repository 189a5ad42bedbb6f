// The item card: one item laid over a block of cells of a grid.
//
// In battle its owner's energies are dropped on its slots; once all are full it fires. Everywhere
// else it is looked at, dragged between grids, bought, sold and absorbed.
#pragma once

#include "core/common_types.h"
#include "core/item_records.h"
#include "engine/ui/pointer.h"
#include "items/i_energy_projectable.h"

class BackpackInventory;
class CharacterStats;
class IEnergyMultiplier;
class ItemEnergy;
class ItemScriptable;
class ItemView;
class PlayerState;
class StatusEffect;
enum class StatusType;

// The rules of a card need no pictures: without a view it is an object with nothing below it, and
// battles are played with thousands of those a second.
class Item : public Component, public IEnergyProjectable, public Pressable, public Draggable {
public:
    REFLECTED_TYPE(Item)

    static constexpr float SIZE_X = 540, SIZE_Y = 425; // of a cell
    static constexpr float timeToDoubleTap = 0.2f;     // real seconds

    // ---- what it tells

    Event<> OnItemPersistantDataSetup;
    Event<> OnItemViewUpdated;
    Event<Item*> OnUseItem;                         // it fires
    Event<Item*, EnergyType, float> OnEnergyCharge; // an energy has landed in a slot: colour and fill
    Event<Item*> OnItemDepleted;                    // the last use of a consumable was spent
    Event<Item*> OnGrabItem, OnDropItem;            // a drag begins and ends
    Event<Item*, bool> OnItemShowInfo;              // a short tap asks what it does; its answer may go
    Event<Item*> OnItemPreviewOpened;
    Event<Item*> OnTapItem, OnPointerUpEv; // pressed, let go; nobody listens yet
    Event<Item*> OnItemDiscarded;          // raised by the dialog that throws it away
    Event<Item*> OnItemPicked;             // ... and by the one that gives it to the hero
    Event<bool> OnItemHoverEnergyWillActivate;
    Event<Item*> OnItemFreezeBroke; // raised by the freeze status

    // ---- what it is

    std::shared_ptr<ItemScriptable> itemInfo;        // its own copy
    Ref<Character> Host;                             // its owner in battle, else none
    std::shared_ptr<const CharacterStats> HostStats; // of whom its numbers are worked out; may be none
    Ref<BackpackInventory> inventory;                // the grid that holds it
    vec2 slotPosition{0};                            // column and row of its upper left cell
    bool IsPersistantDataSetup = false;
    bool CanSwapItems = true;              // may change places with another
    std::vector<vec2> localSlotsPositions; // its cells, seen from the upper left one

    // What it remembers between battles; shared with the content of its grid.
    PersistantItemData& persistanData() const { return *remembered; }
    WholeCard Whole() const; // to be handed on

    // A card without an item yet, or its rules alone.
    static Item* Make(const ItemScriptable& item, Object* parent, bool withPictures = true);
    // One that lies in no grid, with its numbers for a hero. What is larger than its place is drawn smaller.
    static Item* MakeAlone(std::shared_ptr<ItemScriptable> item, std::shared_ptr<const CharacterStats> stats,
                           Object* parent, bool grabbeable);
    static Item* MakeAlone(const WholeCard& whole, std::shared_ptr<const CharacterStats> stats, Object* parent,
                           bool grabbeable);
    // Called right after the card was made; a grid that keeps saved content then tells what it remembers.
    void SetupItem(std::shared_ptr<ItemScriptable> item, Character* host,
                   std::shared_ptr<const CharacterStats> hostStats, BackpackInventory* currentInventory, vec2 slot,
                   bool grabeable);
    void SetupPersistanData(std::shared_ptr<PersistantItemData> data);
    void WorkOutFor(std::shared_ptr<const CharacterStats> stats, bool canUseShrineUpgrade = true); // its numbers
    void InitLocalSlotPositions();
    vec2 Size() const; // of the card, in units of the interface
    bool Covers(vec2 cell) const;

    // ---- energies

    std::vector<ItemEnergy*> currentCost; // a slot for each energy of the cost, in the order of colours
    std::vector<Ref<IEnergyMultiplier>> energyMultipliers;
    EnergyType LastEnergyTypeUsed = EnergyType::RedEnergy;
    bool lastEnergyWasDouble = false;

    Character* EnergyHost() const override { return Host.Get(); }
    bool CanBeFilled() const override;
    void ClearEnergies() override;
    void ProjectEnergy(Energy* energy) override;
    bool AddEnergy(Energy* energy, bool animated) override;
    float EnergyMultiplier() const;
    bool FullyCharged() const;
    bool FullyProyected() const;
    void ForceStopEnergies();                         // the fight is over for its owner: what flies to it is lost
    std::string EnergyClass() const;                  // whose energies it looks for; empty: nobody's in particular
    void SetEnergyType(const std::string& className); // the look of a class's energies, all slots empty

    // Whether these energies, given in this order, would fill the card, and in how many fills of a slot.
    struct EnergyNeed {
        bool enough;
        int count; // -1 when they are not enough
    };
    EnergyNeed EnergyNeededToUse(const std::vector<Energy*>& energies) const;

    // ---- firing, uses and statuses

    std::vector<std::shared_ptr<StatusEffect>> statusEffects; // on the card; they put themselves here
    bool forcedExhaust = false;                               // by a status, whatever uses are left
    int CurrentActivations = 0;                               // this turn; counted by the combatant
    double queuedAt = 0;                                      // when it was filled the last time
    Ref<Object> statusEffectsParent;                          // where their marks are shown; may be none

    bool Exhausted() const;
    bool AllUsesInQueue() const;
    bool LastActivationBeforeExhaustion() const;
    void OnItemTriggered(); // by the combatant, each time a use is played
    void ResetTurnUses();   // it may be used as often again as in a new turn
    void ItemInvoked();     // the card acts ...
    void ItemComback();     // ... and is back
    void AutoUseItem();     // fills it from the hand, all or nothing
    void UpdateStatus(const std::vector<std::shared_ptr<StatusEffect>>& currentCharacterStatusEffects);
    void RemoveStatusEffect(StatusType statusType);
    void RemoveAllStatusEffects();
    void Deplete(); // the grid forgets it, with what it remembered

    // ---- looks

    ItemView* GetView() const { return view.Get(); } // none in battles without pictures
    void UpdateView();                               // after anything about it has changed
    void Refuse(); // what the player wants of it can't be; missing energies show where
    void SetOutlineActive(bool on);

    // ---- touch

    std::string itemPreviewPopup = "ItemPreviewPopup";
    bool grabbed = false;
    vec3 held{0}; // the point of it that stays under the finger

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    bool TakesDrag(vec2) const override { return grabbed; }
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void SetGrabbeable(bool on) { Grabbeable = on; }
    bool MayStayInHand() const; // not once it is locked, or its dialog has closed or been covered
    void LetGo();               // a held card that nobody has taken goes back to its place
    void ShowItemPreview();
    void UpdateToolTip(bool shown);

    // ---- price

    bool InShop() const { return price.has_value(); }
    int Price() const { return price.value_or(0); }
    void SetPrice(std::optional<int> gold); // what its seller asks; none: it isn't for sale
    bool CanBePurchase() const;

protected:
    void OnEnable() override;

private:
    void SetupSlots();
    void ConsumeAfterBursts(Energy& energy, int bursts);
    void HighlightHover(bool active);
    void CheckItemUsage(Energy* energy);
    void CheckEnergies(EnergyType energyType, float efficiency);

    bool CanBeUsedByDoubleTap() const;
    Task<> DoubleTapWindow();
    void BeginDrag();
    void EndDrag();
    Task<> HoldForInfo();
    void StopHold();

    std::shared_ptr<PersistantItemData> remembered;
    Ref<ItemView> view;                   // none in battles without pictures
    std::vector<ItemEnergy*> allEnergies; // as many as it ever needed
    std::vector<Energy*> arriving;        // on their way to its slots
    std::optional<int> price;

    bool Grabbeable = false;
    bool doubleTapUseItem = false; // another press now is a double tap
    bool isBeenUsed = false;       // a double tap is filling it
    bool isExplained = false;      // by its tool tip, when it was pressed
    TaskHandle doubleTapRoutine, InfoRoutine;
    float timeToShowInfo = 0.5f;
    Ref<Object> startingParent; // before the drag
    int prevPosition = -1;      // among its siblings there
    vec3 grabbedPosition{0}, grabbedScale{1};
};

// A hero's, for cards that follow them. They are the very ones: by that a card knows whose purse counts.
std::shared_ptr<const CharacterStats> StatsOf(const PlayerState& hero);
