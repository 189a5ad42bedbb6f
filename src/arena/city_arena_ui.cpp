/*
 * Fills the arena's panel from the run in progress, the account and the preferences, and leads
 * from its buttons to popups, a new name, the search for opponents or a run. UpdateView redraws
 * the panel from that state after a class choice, a name popup, a run given up and a league reset.
 * Practice and ranked matches both pass through StartRun, which makes a run only if there is none,
 * and end in ContinueRun, which leaves the panel. Steps that wait for a popup or the search are
 * tasks, so the panel goes on living meanwhile and ShowSearch has to turn its buttons off.
 */
#include "arena/city_arena_ui.h"

#include "app/hint.h"
#include "app/popup_manager.h"
#include "arena/arena_manager.h"
#include "arena/arena_player_info.h"
#include "arena/arena_tier_info_asset.h"
#include "arena/arena_tier_popups.h"
#include "city/change_class_button.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/stylist_ui.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "classes/skill_preview_popup.h"
#include "core/account.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "cosmetics/player_view_loader.h"
#include "engine/draw/screen.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/storage/preferences.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "services/remote_config_manager.h"

REFLECTION_TYPE(CityArenaUI, CityFeatureUI, normalView, continueView, classButton, classSkill, customizeButton,
                leaderboardButton, tierInfoButton, changeNameButton, practiceButton, rankedButton, continueButton,
                resetButton, MaxHPLabel, EnergyDrawLabel, SkillNameLabel, rankedLocked, rankedLabel, loadingIcon,
                playerInfo, figure)

static constexpr auto chosenKey = "ArenaChosenClass"; // who was chosen or fought last goes in again

void CityArenaUI::Awake() {
    VisitedFeatureUI::Awake();
    classButton->OnClassSelected.Add(this, &CityArenaUI::OnChangeClass);
    classSkill->OnClick.Add(this, &CityArenaUI::OpenSkillClassInfo);
    customizeButton->OnClick.Add(this, &CityArenaUI::OpenStylist);
    leaderboardButton->OnClick.Add(this, &CityArenaUI::OpenLeaderboard);
    tierInfoButton->OnClick.Add(this, &CityArenaUI::OpenTierInfoPopup);
    // What waits returns a Task and has to be handed to StartTask, hence the lambdas here; the
    // plain handlers are bound directly.
    changeNameButton->OnClick.Add(this, [this] { StartTask(ChangeName()); });
    practiceButton->OnClick.Add(this, &CityArenaUI::StartPractice);
    rankedButton->OnClick.Add(this, [this] { StartTask(StartRanked()); });
    continueButton->OnClick.Add(this, &CityArenaUI::ContinueRun);
    resetButton->OnClick.Add(this, [this] { StartTask(GiveUp()); });
    CityBus().AddEventListener<OnArenaEloReset>(this, &CityArenaUI::OnLeagueReset);
    // Hidden until ShowLeagueIsSilent lets it rise from a button.
    rankedLocked->GetObject().SetActive(false);
    loadingIcon->SetActive(false);
    UpdateView();
}

void CityArenaUI::OnPanelOpenedHandler() {
    VisitedFeatureUI::OnPanelOpenedHandler();
    UpdateView();
    // Decided anew at each opening; with PvP enabled the reason is an empty text.
    LockWith(*rankedButton,
             RemoteConfigManager::PvpEnabled() ? LocalizedText() : LocalizedText{"Arena", "arena_ranked_locked"});
    // Rewards go first. If some were shown, the look at the tier is put off, and nothing is lost:
    // the last promotion stays as it was stored until CheckPromotion runs.
    if (!ArenaManager::TryShowPendingRewards()) CheckPromotion();
}

// The class of a run in progress beats the one in the preferences, so everything that asks here
// shows and starts the same hero.
const ClassScriptable& CityArenaUI::CurrentClass() const {
    auto& game = Game();
    if (ArenaManager::HasStateData())
        return *game.GetArenaDeravClass(ArenaManager::ArenaState().playerStateData->Class);
    auto chosen = PlayerClass(Preferences::GetInt(chosenKey));
    // The preference may name a class that this player hasn't unlocked; the warrior takes its
    // place.
    return *game.GetArenaDeravClass(game.IsClassUnlocked(chosen) ? chosen : PlayerClass::WARRIOR);
}

void CityArenaUI::UpdateView() {
    bool runs = ArenaManager::HasStateData();
    normalView->SetActive(!runs);
    continueView->SetActive(runs);
    // arenaLevel counts from 0, so level 2 shows round 3. At arenaLevel == TOTAL_ROUNDS the
    // minimum keeps the label from naming a round beyond the last.
    int round = std::min(ArenaManager::ArenaState().arenaLevel + 1, ArenaManager::TOTAL_ROUNDS);
    LocalizedLabel::Show(*continueButton->GetObject().GetInChildren<Label>(true), {"Arena", "arena_continue", {round}});
    auto& heroClass = CurrentClass();
    // The preference follows the run, so that CurrentClass still gives the same hero once the run
    // is gone.
    if (runs) Preferences::SetInt(chosenKey, int(heroClass.Class));
    classButton->UpdateState(heroClass);
    classButton->LockWith(runs ? LocalizedText{"Arena", "arena_class_locked"} : LocalizedText());
    MaxHPLabel->text = NumberText(heroClass.baseStats.MaxHP());
    EnergyDrawLabel->text = NumberText(heroClass.baseStats.BaseEnergyDraw);
    LocalizedLabel::Show(*SkillNameLabel, heroClass.GetCurrentSkill(0)->Name);
    // The class name serves twice: as the view to load and as the key of the cosmetics worn in the
    // arena.
    std::string name(NameOf(heroClass.Class));
    figure->LoadView(name, Account().CosmeticsState.ArenaCosmeticsByClassTypeMap[name]);
    playerInfo->GetObject().SetActive(!Account().PlayerArenaName.empty());
    // A state made only to carry the rating; its other fields keep their defaults.
    ArenaPlayerStateData player;
    player.eloRating = Account().currentElo;
    playerInfo->Setup(player);
}

void CityArenaUI::OnChangeClass(PlayerClass playerClass) {
    // Has to be stored before UpdateView, which reads it back through CurrentClass.
    Preferences::SetInt(chosenKey, int(playerClass));
    UpdateView();
    Log("Changed class to " + std::string(NameOf(playerClass)));
}

// ---- What there is to look at

void CityArenaUI::OpenSkillClassInfo() {
    auto& heroClass = CurrentClass();
    auto& skill = *heroClass.GetCurrentSkill(0);
    // The preview gets a hero newly made from the class, not the one of the run.
    PopupManager::Instance()
        ->OpenPopup<SkillPreviewPopup>(SkillPreviewPopup::NameFor(heroClass.Class, 0))
        ->Setup(*PlayerState::NewHero(heroClass), skill.Name, skill.Explanation(), skill.ProgressDescription);
    Log("Read Skill Info for " + std::string(NameOf(heroClass.Class)));
}

void CityArenaUI::OpenStylist() {
    Log("Opened Stylist");
    StylistUI::Open(std::string(NameOf(CurrentClass().Class)), true);
}

void CityArenaUI::OpenLeaderboard() {
    // Asked at the tap: without PvP the notice rises from this button and no popup opens.
    if (!RemoteConfigManager::PvpEnabled()) return ShowLeagueIsSilent(*leaderboardButton);
    PopupManager::Instance()->OpenPopup("ArenaLeaderboardPopup");
    Log("Opened Arena Leaderboard Popup");
}

void CityArenaUI::OpenTierInfoPopup() {
    PopupManager::Instance()->OpenPopup("ArenaTierInfoPopup");
    Log("Opened Arena Tier Info");
}

void CityArenaUI::ShowLeagueIsSilent(const Button& where) {
    auto place = where.GetTransform().Position();
    // Half the label's width is the least distance of its middle from either edge. With a label
    // 400 wide on a screen of 1080, x stays within 200 and 880, so a button at 950 gives 880.
    // std::clamp needs its bounds in order, so the label must not be wider than the screen.
    float half = rankedLocked->GetObject().GetRect()->Size().x / 2; // it stays on the screen
    place.x = std::clamp(place.x, half, Screen::Size().x - half);
    // All buttons share this one label. A second tap within the 1.5 seconds would otherwise leave
    // two moves and two fades pulling at it.
    Tween::KillAll(rankedLocked);
    rankedLocked->GetObject().SetActive(true);
    rankedLocked->GetTransform().SetPosition(place);
    Tween::Move(rankedLocked, place + vec3(0, 200, 0), 1.5f);
    // From(1) makes it opaque again after an earlier fade. InQuart holds the fade back: after half
    // the time only 1/16 of it is done, so the text can be read while it rises.
    Tween::Fade(rankedLocked, 0, 1.5f).From(1).Ease(Ease::InQuart);
}

// ---- The player's name

Task<bool> CityArenaUI::AskForName() {
    auto before = Account().PlayerArenaName;
    auto& city = CityManager::Instance()->UI();
    if (!before.empty()) city.ActiveGoldView(true); // another one has its price
    playerInfo->GetObject().SetActive(false);       // the gold needs its place
    Ref<BasePopUp> popup = PopupManager::Instance()->OpenPopup("ChooseYourNamePopup");
    // The popup may be gone altogether before this looks again, hence the test of the reference
    // before IsClosing.
    co_await Until([&] { return !popup || popup->IsClosing(); });
    if (!before.empty()) city.ActiveGoldView(false);
    // Also brings playerInfo back, provided there is a name by now.
    UpdateView();
    co_return Account().PlayerArenaName != before;
}

Task<> CityArenaUI::ChangeName() {
    bool changed = co_await AskForName();
    if (changed) Log("Changed Name");
}

// ---- Into a run, and out of it

void CityArenaUI::StartPractice() {
    // A run in progress is never replaced from here; it goes on through the continue button.
    if (ArenaManager::HasStateData()) return;
    Log("Started Practice Match");
    StartRun(false);
}

Task<> CityArenaUI::StartRanked() {
    if (!RemoteConfigManager::PvpEnabled()) {
        ShowLeagueIsSilent(*rankedButton);
        co_return;
    }
    // A ranked match needs a name. Whoever closes the popup without one stays on the panel, and no
    // search begins.
    if (Account().PlayerArenaName.empty()) {
        Log("Selected Name");
        bool hasName = co_await AskForName();
        if (!hasName) co_return;
        Log("Started Ranked Name");
    }
    Log("Started Ranked Match");
    // The buttons stay off until the search is over, since StartRun asks for CurrentClass only
    // afterwards.
    ShowSearch(true);
    bool found = co_await ArenaManager::StartMatchMaking();
    ShowSearch(false);
    if (found) StartRun(true);
    else ShowLeagueIsSilent(*rankedButton);
}

void CityArenaUI::ShowSearch(bool searching) {
    // More than a picture: OnLeagueReset reads the icon's active state to learn whether a search
    // is going on.
    loadingIcon->SetActive(searching);
    rankedLabel->SetActive(!searching);
    auto& city = CityManager::Instance()->UI();
    city.BlockBannerInput(searching);
    city.ActiveSettingsButton(!searching);
    ActiveButtons(!searching);
}

void CityArenaUI::ActiveButtons(bool active) {
    for (auto& button : {rankedButton, practiceButton, changeNameButton, customizeButton, leaderboardButton,
                         tierInfoButton, continueButton, resetButton})
        button->SetInteractable(active);
    classButton->EnableButton(active);
}

void CityArenaUI::StartRun(bool ranked) {
    // After the waits in StartRanked there may be a run already. It is continued as it is, and the
    // ranked argument then has no effect.
    if (!ArenaManager::HasStateData()) ArenaManager::StartRun(CurrentClass(), ranked);
    ContinueRun();
}

void CityArenaUI::ContinueRun() {
    // Keeps a second tap from continuing twice. They aren't turned on again here, because the
    // panel is being left.
    ActiveButtons(false);
    Log("Continue Current Match");
    FeaturePanel().Leave();
    ArenaManager::Instance()->ContinueRun();
}

Task<> CityArenaUI::GiveUp() {
    bool done = co_await ArenaManager::GiveUp();
    // Not given up: the run and the view stay as they are.
    if (!done) co_return;
    Log("Deleted current arena run");
    UpdateView();
    // The panel behind is already up to date; the tier popup waits until the others are closed
    // instead of covering them.
    co_await Until([] { return !PopupManager::Instance()->ArePopupsOpen(); }); // what it came to
    CheckPromotion();
}

// ---- The league

void CityArenaUI::OnLeagueReset() {
    // A panel that has been left isn't redrawn and shows no rewards.
    if (FeaturePanel().Left()) return;
    UpdateView();
    bool searches = loadingIcon->IsActive(); // a run is about to begin: the next visit shows it
    // Without the focus nothing pops up; OnPanelOpenedHandler tries the rewards again.
    if (FeaturePanel().Focused() && !searches) ArenaManager::TryShowPendingRewards();
}

void CityArenaUI::CheckPromotion() {
    // Compares the tier of the rating stored at the last change with the tier of today's rating.
    // If tiers began at 100 and 200, a stored 210 would stay while the rating climbs to 250, and a
    // fall to 190 would then show as a step down.
    auto &before = ArenaTierInfoAsset::Of(double(Preferences::GetFloat(ArenaManager::LAST_PROMOTION))),
         &now = ArenaTierInfoAsset::Of(Account().currentElo);
    ArenaManager::UnlockTierSkins();
    // Comes before the early return, so that unlocked skins are saved even when the tier is the
    // same.
    Game().saveManager->SaveGameState();
    // Comparing addresses is enough as long as Of returns a reference to the same tier object for
    // every rating within a tier.
    if (&before == &now) return;
    // Stored before the popup opens, so the same change isn't shown again. The last argument below
    // is true for a rise and false for a fall.
    Preferences::SetFloat(ArenaManager::LAST_PROMOTION, float(Account().currentElo));
    PopupManager::Instance()
        ->OpenPopup<ArenaTierUpgradePopup>("ArenaTierUpgradePopup")
        ->StartAnimation(before, now, now.baseEloRating > before.baseEloRating);
    CityBus().Dispatch(OnStateModificatedEvent());
}
