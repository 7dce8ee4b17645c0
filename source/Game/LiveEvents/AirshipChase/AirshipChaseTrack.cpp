/*
 * Turns a race's leaderboard into rows of airships and plays their flights. Setup collects the
 * competitors, assigns them to rows and leaves airships with a gain to animate at their previous
 * score. ProcessAnimations then lets the manager shared by the rows start the flights, waits until
 * the rows report that they are idle, and plays the end of the race if the event has reached it.
 * Animation events raise and lower the flag behind that wait. The day track remembers which
 * progress it has shown, whereas in the night race the rows remember it.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChaseTrack.h"

#include "Game/Airships/IAirshipService.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/AirshipChase/AirshipChasePVPModel.h"
#include "Game/Player/Records/PvpStates.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using namespace Norvex;
using Item = AirshipChaseLeaderboardItem;
using Track = AirshipChaseLeaderboardStateBinder;
using DayTrack = AirshipChasePVPLeaderboardStateBinder;
using NightTrack = AirshipChaseGemPvpLeaderboardStateBinder;

// --- A row ---

PVPPlayerProgression &Item::Progression() const { return *GetComponent<PVPPlayerProgression>(); }

// The order matters: Animates compares the scores of the stored competitor, and ShowWinner may
// play the chest clip, which needs isWinnerPlayer and must come after the chest's height is set to
// 0. With scores 3 before and 5 now, an animating row starts at 3 and any other row stands at 5 at
// once.
void Item::Initialize(const Competitor &newCompetitor, bool isWinner, bool mayAnimate) {
    competitor = newCompetitor;
    isWinnerPlayer = isWinner;
    isAnimating = false;
    animates = Animates(mayAnimate);
    PVPPlayerProgression &progression = Progression();
    progression.targetLevelsWon = animates ? PrevProgress() : CurrProgress();
    progression.UpdateCurrentLevels();
    progression.IsWinnerPlayer = isWinner;
    ShowPlayer();
    winChest->SetSize(RectTransform::Axis::Vertical, 0);
    ShowWinner(isWinner);
    UpdateAirshipImage();
    TryLoadThemeData();
}

void Item::Clear() {
    competitor = {};
    Progression().targetLevelsWon = 0;
    Progression().IsWinnerPlayer = false;
}

void Item::ShowPlayer() const {
    if (competitor.curData.isLocalPlayer) {
        playerIcon->SetupWithLocalPlayer();
    } else if (competitor.curData.playerId.empty()) {
        // An opponent without a player id has no profile to load, but still has a name to show.
        playerIcon->SetupWithEmptyPlayer();
        if (playerIcon->NamePart())
            playerIcon->NamePart()->SetupWithText(competitor.curData.Name());
    } else {
        playerIcon->SetupWithPlayerId(competitor.curData.playerId);
    }
}

void Item::SetVisible(bool visible) const {
    Progression().SetDisplayParticlesAirshipMove(visible);
    winChest->Host()->SetActive(visible);
    playerIcon->SetVisible(visible);
    for (const Ref<Image> &image : images)
        image->SetEnabled(visible);
    for (const Ref<Label> &text : texts)
        text->SetEnabled(visible);
}

// --- A row's airship ---

void Item::UpdateAirshipImage() {
    const ServiceRef<IAirshipService> airships;
    const std::string own = airships ? airships->UserAirshipKey() : "";
    std::string key = own;
    if (!competitor.curData.isLocalPlayer) {
        // The opponent's hash picks the airship, with the player's own key passed along. The
        // themed pool goes first; the default pool steps in while the theme is not loaded or when
        // it yields no key.
        const auto choose = [&](const Ref<AirshipChaseOpponentAirshipPoolThemedData> &pool) {
            return pool ? pool->GetAirshipKeyFromHash(own, competitor.curData.hash) : std::string();
        };
        key = choose(airshipChaseOpponentAirshipPoolThemedData);
        if (key.empty())
            key = choose(defaultOpponentAirshipPool);
    }
    airshipWeakReferenceImage.LoadAndSetSprite(airshipChasePlayerAirshipSpriteTable->GetSpriteWeakReference(key));
}

void Item::TryLoadThemeData() {
    const ServiceRef<IThemeService> themes;
    // A row is initialized again at each Setup, so a pool that has already arrived is kept and not
    // requested again. Until it arrives, the row shows the image chosen without it.
    if (airshipChaseOpponentAirshipPoolThemedData || !themes)
        return;
    themes->LoadThemeDataContainer<AirshipChaseOpponentAirshipPoolThemedData>(
        {this, [this](AirshipChaseOpponentAirshipPoolThemedData *pool) {
             airshipChaseOpponentAirshipPoolThemedData = pool;
             if (pool)
                 UpdateAirshipImage();
         }});
}

// --- A row's flights ---

void Item::SetVisualProgressionForAnimation() const {
    // Rows that don't animate already stand at their current score. For the others this opens the
    // gap that is flown: from 3 to 5, the current level becomes 3 and the target 5.
    if (!animates)
        return;
    Progression().SetCurLevelsWon(PrevProgress());
    Progression().targetLevelsWon = CurrProgress();
}
void Item::SetVisualProgressionAtCurrentProgress() const {
    Progression().targetLevelsWon = CurrProgress();
    Progression().UpdateCurrentLevels();
}

void Item::OnEndAnimation() {
    isAnimating = false;
    OnAnimated();
}
void Item::OnEndEventExpireAnimation() {
    // The chest clip starts before the row reports itself idle, and WaitForRows does not wait for
    // that clip.
    TryShowChest();
    OnEndAnimation();
}

void Item::TryShowChest() const {
    auto *clips = GetComponent<ClipPlayer>();
    if (isWinnerPlayer && clips && ChestClip())
        clips->Play(ChestClip()->Name());
}

void AirshipChasePVPLeaderboardItem::ShowWinner(bool isWinner) {
    if (DebugUI)
        DebugUI->Host()->SetActive(false);
    // After the end has been played, the chest takes the place of the winner's player object; the
    // other rows keep theirs.
    playerObject->SetActive(!isWinner || !hasPlayedEndAnimations);
    if (hasPlayedEndAnimations)
        TryShowChest();
}
AnimationClip *AirshipChasePVPLeaderboardItem::ChestClip() const {
    return hasPlayedEndAnimations ? winChestEndAnimClip.Get() : AirshipChaseLeaderboardItem::ChestClip();
}

// Ignores the track's permission and judges by the scores. A gain from 2 to 5 flies once, after
// which OnAnimated stores the pair (2, 5) and the same pair stays still; a later (5, 7) flies
// again. An unchanged or lower score never flies.
bool AirshipChaseGemPvpLeaderboardItem::Animates(bool) const {
    return std::pair(PrevProgress(), CurrProgress()) != lastLocalScoresAnimated && CurrProgress() > PrevProgress();
}

// --- Assigning rows ---

const std::vector<Item *> &Track::Rows() {
    // The search is repeated as long as it finds nothing. Index 0 is the player's place, so his
    // row needs the lowest id; an id left at its default of -1 would sort ahead of ids from 0 up.
    if (rows.empty()) {
        rows = GetComponentsInChildren<Item>(true);
        std::ranges::stable_sort(rows, {}, &Item::ItemId);
    }
    return rows;
}
PVPPlayerManager *Track::Manager() { return Rows().empty() ? nullptr : Rows().front()->Progression().PlayerManager(); }

uint32_t Track::WinnerOf(const std::vector<Competitor> &competitors) {
    // Starting from 0 means that before anyone has scored, all are tied and the player leads. With
    // scores 4, 7, 7 and hashes 10, 50, 20, hash 20 wins, unless 50 is the player. An empty list
    // returns the largest uint32_t.
    int32_t most = 0;
    for (const Competitor &competitor : competitors)
        most = std::max(most, competitor.curData.progress);
    uint32_t winner = std::numeric_limits<uint32_t>::max();
    for (const Competitor &competitor : competitors) {
        if (competitor.curData.progress != most)
            continue;
        if (competitor.curData.isLocalPlayer)
            return competitor.curData.hash;
        winner = std::min(winner, competitor.curData.hash);
    }
    return winner;
}

void Track::ShowCompetitors(const std::vector<Competitor> &competitors, bool mayAnimate) {
    if (Rows().empty())
        return;
    const uint32_t winner = WinnerOf(competitors);
    std::vector<bool> isTaken(Rows().size(), false);
    size_t nextRow = 1;
    for (const Competitor &competitor : competitors) {
        // Row 0 is reserved for the player and stays hidden if he is not in the list. Opponents
        // fill the rows from 1 in list order; those beyond the last row are not shown, though they
        // still count in choosing the winner.
        const size_t row = competitor.curData.isLocalPlayer ? 0 : nextRow++;
        if (row >= Rows().size())
            continue;
        isTaken[row] = true;
        Rows()[row]->Initialize(competitor, competitor.curData.hash == winner, mayAnimate);
    }
    for (size_t row = 0; row < Rows().size(); ++row)
        if (!isTaken[row])
            Rows()[row]->Clear();
    // Must come between Initialize and SetVisualProgressionForAnimation: the manager has to place
    // the airships while the targets still hold the starting scores, not the ones to fly to.
    if (Manager())
        Manager()->HardSetNewState();
    for (size_t row = Rows().size(); row-- > 0;) {
        Rows()[row]->SetVisible(isTaken[row]);
        if (isTaken[row])
            Rows()[row]->SetVisualProgressionForAnimation();
    }
}

Routine Track::WaitForRows() {
    // The flags are set by animation events, so just after a flight is requested no row may be
    // marked yet. Without this frame the wait could end before the flight begins.
    co_await NextFrame();
    // Also true once the popup has closed, since flights would never end there.
    const Delegate<bool()> haveArrived(this, [this] {
        return !IsActiveAndEnabled() ||
               std::ranges::none_of(Rows(), [](const Item *row) { return row->IsAnimating(); });
    });
    co_await WaitForContent(haveArrived, "the end of an airship's flight");
}

// --- Turning the screen ---

void Track::Bind() { orientationHandlers.Add<ScreenOrientationChangeEvent>(this, &Track::OnOrientationChange); }
void Track::Unbind() { orientationHandlers.Remove(); }
void Track::OnOrientationChange() { StartRoutine(HardFixScreenPositions()); }

// Puts the airships in place in the next frame, when the turned screen has been laid out.
Routine Track::HardFixScreenPositions() {
    co_await NextFrame();
    // Gains not yet flown are given up here: the airships go straight to their current score.
    for (const Item *row : Rows())
        row->SetVisualProgressionAtCurrentProgress();
    if (Manager())
        Manager()->HardSetNewState();
}

// --- Day race ---

void DayTrack::OnCreated() {
    AirshipChaseLeaderboardStateBinder::OnCreated();
    // Registered at creation and not in Bind, so that a return to the map is noticed while the
    // popup is unbound too.
    worldHandlers.Add<LoadWorld>(this, &DayTrack::OnLoadWorld);
}

AirshipChasePvpState *DayTrack::State() const {
    const auto *race = ModelAs<AirshipChasePVPModel>();
    return race ? dynamic_cast<AirshipChasePvpState *>(race->State()) : nullptr;
}

PlayerFacingStates DayTrack::PlayerFacingState() const {
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(EventModel());
    // A missing layer counts as an ended race here, whereas the night track falls back to START
    // and so plays no end.
    return layer ? layer->CurrentState() : PlayerFacingStates::END;
}

void DayTrack::Setup(IEventModel *const &model) {
    AirshipChaseLeaderboardStateBinder::Setup(model);
    auto *race = ModelAs<AirshipChasePVPModel>();
    if (!race)
        return;
    std::vector<Competitor> competitors;
    for (const IBasicPVPModel::ItemData &row : race->GetLeaderboardList()) {
        Competitor &competitor = competitors.emplace_back(row.curData, row.prevData);
        // A competitor seen for the first time starts from the event's previous progress, later
        // ones from what was last shown. If 5 was shown and the event now reports 6 as both old
        // and new, the airship still flies from 5 to 6, and 6 is stored for next time.
        int32_t &shown = lastShownProgress.try_emplace(row.curData.hash, row.prevData.progress).first->second;
        competitor.prevData.progress = std::exchange(shown, row.curData.progress);
    }
    const bool hasEnded = State() && State()->AlreadyPlayedEndAnimations();
    for (Item *row : Rows())
        if (auto *item = dynamic_cast<AirshipChasePVPLeaderboardItem *>(row))
            item->SetHasPlayedEndAnimations(hasEnded);
    ShowCompetitors(competitors, canPlayProgressAnimations);
    if (descText)
        descText->SetText(Services::Translation()->Translate(
            race->RunType() == AirshipChaseRunType::Day ? descKeyFirstWin : descKeyAnyWin));
}

Routine DayTrack::ProcessAnimations(Action onAnimComplete) {
    if (!State() || State()->AlreadyPlayedEndAnimations()) {
        co_await WaitForRows();
        onAnimComplete();
        co_return;
    }
    if (genericRewardTooltip && PlayerFacingState() == PlayerFacingStates::PROGRESS &&
        !State()->HasAutoDisplayedRewardsToolTipOnce()) {
        // Recorded before the wait, so that closing the popup while the tooltip is open doesn't
        // bring it up again. The flights start after it has been hidden.
        State()->SetHasAutoDisplayedRewardsToolTipOnce(true);
        ServiceRef<User>()->ApplyChanges();
        genericRewardTooltip->Show(false);
        co_await WaitForSeconds(rewardToolTipAutoDisplayDurationInSeconds);
        genericRewardTooltip->Hide();
    }
    // The popup may have closed meanwhile.
    if (Manager() && IsActiveAndEnabled())
        Manager()->ProcessNewState();
    co_await WaitForRows();
    // Read after the flights, as the race may have ended during them.
    const PlayerFacingStates state = PlayerFacingState();
    if (State() && IsActiveAndEnabled() && (state == PlayerFacingStates::CLAIM || state == PlayerFacingStates::END)) {
        if (Manager())
            Manager()->simulateEventEnd();
        // Set as soon as the end begins, not when it finishes, so an end cut short by closing the
        // popup counts as played. The rows learn of it at the next Setup.
        State()->SetAlreadyPlayedEndAnimations(true);
        ServiceRef<User>()->ApplyChanges();
    }
    co_await WaitForRows();
    onAnimComplete();
    // From now on Setup puts the airships at their current score, until LoadWorld allows flights
    // again.
    canPlayProgressAnimations = false;
}

void DayTrack::OnHideComplete() {
    // Once the end has been played, the track is left in its final state instead of being reset.
    if (Manager() && (!State() || !State()->AlreadyPlayedEndAnimations()))
        Manager()->ResetAll();
    AirshipChaseLeaderboardStateBinder::OnHideComplete();
}

// --- Night race ---

void NightTrack::Setup(IEventModel *const &model) {
    AirshipChaseLeaderboardStateBinder::Setup(model);
    const auto *race = ModelAs<AirshipChaseGemPvpModel>();
    auto *leaderboard = race ? race->Leaderboard() : nullptr;
    AirshipChaseGemPvpLeaderboardComponent::Wrappers wrappers;
    // Without a list the rows keep what they showed before.
    if (!leaderboard || !leaderboard->TryGetLeaderboardList(wrappers))
        return;
    std::vector<Competitor> competitors;
    for (const AirshipChaseGemPvpWrapperData &wrapper : wrappers)
        competitors.emplace_back(wrapper.curData, wrapper.prevData);
    ShowCompetitors(competitors, true);
}

Routine NightTrack::ProcessAnimations(Action onAnimComplete) {
    if (Manager())
        Manager()->ProcessNewState();
    co_await WaitForRows();
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(EventModel());
    const PlayerFacingStates state = layer ? layer->CurrentState() : PlayerFacingStates::START;
    // The prize may have been claimed meanwhile, which closes the popup.
    if (Manager() && IsActiveAndEnabled() && (state == PlayerFacingStates::CLAIM || state == PlayerFacingStates::END))
        Manager()->simulateEventEnd();
    co_await WaitForRows();
    onAnimComplete();
}

void NightTrack::OnHideComplete() {
    if (Manager())
        Manager()->ResetAll();
    AirshipChaseLeaderboardStateBinder::OnHideComplete();
}

// --- Descriptions ---

void Item::Describe(TypeDescription<AirshipChaseLeaderboardItem> type) {
    // WaitForRows relies on the start methods being called by animation events: if they were not,
    // it would find no row in flight and return early.
    type.Base<Component>()
        .Fields<&Item::playerIcon, &Item::airshipWeakReferenceImage, &Item::itemId, &Item::images, &Item::texts,
                &Item::winChestFullAnimClip, &Item::winChest, &Item::playerObject,
                &Item::airshipChasePlayerAirshipSpriteTable, &Item::defaultOpponentAirshipPool>()
        .Methods<&Item::OnStartAnimation, &Item::OnEndAnimation, &Item::OnStartEventExpireAnimation,
                 &Item::OnEndEventExpireAnimation>();
}
void AirshipChasePVPLeaderboardItem::Describe(TypeDescription<AirshipChasePVPLeaderboardItem> type) {
    type.Base<AirshipChaseLeaderboardItem>()
        .Fields<&AirshipChasePVPLeaderboardItem::winChestEndAnimClip, &AirshipChasePVPLeaderboardItem::DebugUI>();
}
void AirshipChaseGemPvpLeaderboardItem::Describe(TypeDescription<AirshipChaseGemPvpLeaderboardItem> type) {
    type.Base<AirshipChaseLeaderboardItem>();
}
void Track::Describe(TypeDescription<AirshipChaseLeaderboardStateBinder> type) { type.Base<PVPPopupComponent>(); }
void DayTrack::Describe(TypeDescription<AirshipChasePVPLeaderboardStateBinder> type) {
    type.Base<AirshipChaseLeaderboardStateBinder>()
        .Fields<&DayTrack::descText, &DayTrack::descKeyAnyWin, &DayTrack::descKeyFirstWin,
                &DayTrack::genericRewardTooltip, &DayTrack::rewardToolTipAutoDisplayDurationInSeconds>();
}
void NightTrack::Describe(TypeDescription<AirshipChaseGemPvpLeaderboardStateBinder> type) {
    type.Base<AirshipChaseLeaderboardStateBinder>();
}
DESCRIBED_TYPE(AirshipChasePVPLeaderboardItem, "Tarrowby.AirshipChasePVPLeaderboardItem")
DESCRIBED_TYPE(AirshipChaseGemPvpLeaderboardItem, "Tarrowby.AirshipChaseGemPvpLeaderboardItem")
DESCRIBED_TYPE(AirshipChasePVPLeaderboardStateBinder, "Tarrowby.AirshipChasePVPLeaderboardStateBinder")
DESCRIBED_TYPE(AirshipChaseGemPvpLeaderboardStateBinder, "Tarrowby.AirshipChaseGemPvpLeaderboardStateBinder")

}
