/*
 * Runs a stored state machine that picks which special piece the tutorial popup explains next.
 * InitialSurfacing walks through the configured order once, ReSurfacing then brings back pieces
 * that the player leaves untapped, and Done ends the guide, with End before it when the bookend
 * popups are in use. Loading a level makes the tutorial due or silences it, the end of a level
 * updates the counters, and the popup's calls move the guide on. Mode, next piece and counters are
 * kept in the player's state, while tutorialsShown and boardStatsCollector are renewed with each
 * level.
 */
#include "Game/Achievements/FtueModPieceGameplayModel.h"

#include "Game/Achievements/ModPieceGameplayFtuePopup.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;
using namespace MatchGame;
using Popup = ModPieceGameplayFtuePopup;

// A kind of special piece, with its counters and the keys of its settings.
struct FtueModPieceGameplayModel::Piece {
    // Also the key in the "tappable" setting and the value stored as nextFtue.
    std::string_view name;
    // Member pointers of the shared base, so one pair serves both LevelAttempts() and NoTaps().
    int32_t (FtueModPieceCounts::*count)() const;
    void (FtueModPieceCounts::*setCount)(int32_t) const;
    // This key belongs to the player's state, noTapsKey to the configuration.
    std::string_view resurfacedKey;
    std::string_view noTapsKey;

    static const Piece *Find(std::string_view name);
    static const std::array<Piece, 4> all;
};

const std::array<FtueModPieceGameplayModel::Piece, 4> FtueModPieceGameplayModel::Piece::all{
    {{Popup::BEE, &FtueModPieceCounts::Bee, &FtueModPieceCounts::SetBee, "ftueBeeResurf", "beeNoTapsResurface"},
     {Popup::BOMB_BREAKER, &FtueModPieceCounts::BombBreaker, &FtueModPieceCounts::SetBombBreaker, "ftueBombBrResurf",
      "bombBreakerNoTapsResurface"},
     {Popup::RAINBOW_CAKE, &FtueModPieceCounts::RainbowCake, &FtueModPieceCounts::SetRainbowCake, "ftueRainbowCkResurf",
      "rainbowCakeNoTapsResurface"},
     {Popup::LINE_BREAKER, &FtueModPieceCounts::LineBreaker, &FtueModPieceCounts::SetLineBreaker, "ftueLineBrResurf",
      "lineBreakerNoTapsResurface"}}};

// Returns a pointer into the static table, so it may be kept, as resurfacingOrder does. Null for
// unknown names, and the caller decides whether that is an error.
const FtueModPieceGameplayModel::Piece *FtueModPieceGameplayModel::Piece::Find(std::string_view name) {
    const auto found = std::ranges::find(all, name, &Piece::name);
    return found == all.end() ? nullptr : &*found;
}

// Bookend names share nextFtue with the piece names but have no entry in Piece::all, so a failed
// Find isn't an error for them.
static bool IsBookend(std::string_view next) {
    return next == Popup::START_EVENT || next == Popup::END_EVENT || next == Popup::FORCE_END_EVENT;
}

// The default argument is evaluated where the function is called, so the log entry carries the
// caller's position and not this helper's.
static void ReportPieceError(const std::string &message, CallSite site = std::source_location::current()) {
    Services::GetLogger<FtueModPieceGameplayModel>().Error({message, site});
}

// --- Setting up ---

void FtueModPieceGameplayModel::InitializeComponents() {
    BaseTBAchievementModel::InitializeComponents();
    for (const Owned<DataAsset> &component : Components())
        if (const auto holder = dynamic_cast<IEventModelHolder *>(component.get()))
            holder->SetEventModel(this);
}

// Fills resurfacingOrder by appending, so it expects to run once per model. An unsupported entry
// is logged and left out of that list.
void FtueModPieceGameplayModel::InitializeServices() {
    BaseTBAchievementModel::InitializeServices();
    for (const Value &entry : SurfacingOrderConfig()) {
        if (const Piece *piece = entry.IsText() ? Piece::Find(entry.AsText()) : nullptr)
            resurfacingOrder.push_back(piece);
        else
            ReportPieceError(
                Format("FtueModPieceGameplayModel.InitializeServices failed - Unsupported SurfacingOrder piece:[{0}]",
                       TryConvert<std::string>(entry).value_or("")));
    }
    // Raising the configured version restarts the guide once for each player. With 2 configured
    // and 1 stored, the guide is reset and 2 is stored; the next time 2 >= 2 returns early. If
    // neither is set, 0 >= 0 leaves the state alone.
    const int32_t version = ConfigData<int32_t>("stateResetV", 0);
    if (GetStateData<int32_t>("stateResetV", 0) >= version)
        return;
    Reset();
    SetStateData("stateResetV", version);
}

void FtueModPieceGameplayModel::AddEventListeners() {
    using Self = FtueModPieceGameplayModel;
    BaseTBAchievementModel::AddEventListeners();
    // Registered even for a finished guide, since levels still depend on the switch that it
    // updates. The direct call below sets that switch at once, without waiting for a first change.
    handlers.Add<FeatureService::FeatureStateChangeEvent>(this, &Self::OnFeatureStateChange);
    OnFeatureStateChange();
    // A finished guide needs no level events, so those handlers aren't added.
    if (FtueMode() == Mode::Done)
        return Silence();
    handlers.Add<LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    handlers.Add<LevelLoseEvent>(this, &Self::OnLevelLoseOrQuit);
    handlers.Add<LevelQuitEvent>(this, &Self::OnLevelLoseOrQuit);
    handlers.Add<LevelLoadComplete>(this, &Self::OnLevelLoadComplete);
}

void FtueModPieceGameplayModel::RemoveEventListeners() {
    BaseTBAchievementModel::RemoveEventListeners();
    // Lifts the restriction. Otherwise a last false from OnFeatureStateChange would stay in force
    // after this model stopped updating it.
    ServiceRef<IGameplayModifierService>()->SetLevelsMayEnable(true);
}

// Lets levels enable gameplay modifiers only when the guide that explains these is ready.
void FtueModPieceGameplayModel::OnFeatureStateChange() {
    ServiceRef<IGameplayModifierService>()->SetLevelsMayEnable(FeatureServiceReady());
}

// Mode None makes the next OnLevelLoadComplete start over with InitialSurfacing, provided that the
// guide is at work there.
void FtueModPieceGameplayModel::Reset() {
    ServiceRef<User>()->Tutorials().ResetCompletion(TutorialId());
    SetFtueMode(Mode::None);
    SetNextFtue("");
}

FeaturedEventType FtueModPieceGameplayModel::IsFeatured() const {
    return FeaturedEventType(int32_t(FeaturedEventType::WelcomeScreen) | int32_t(FeaturedEventType::Badge) |
                             int32_t(FeaturedEventType::InGameBanner));
}

std::vector<Value> FtueModPieceGameplayModel::SurfacingOrderConfig() const {
    // A missing setting gives a null list, which callers get as an empty vector.
    const List order = ConfigData<List>("surfacingOrder", nullptr);
    return order ? std::vector<Value>(order.Items().begin(), order.Items().end()) : std::vector<Value>();
}

bool FtueModPieceGameplayModel::IsAtWork() const { return CanShowComponents() && LevelUtil::IsInLevelNewGameplay(); }

// Unlike IsAtWork, this doesn't ask for FeatureServiceReady().
bool FtueModPieceGameplayModel::ShouldShowComponent() const { return IsActive() && LevelUtil::IsInLevelNewGameplay(); }

bool FtueModPieceGameplayModel::CanShowPreLevelPopupDecorator() const {
    const std::string mode = FtueMode();
    return (mode == Mode::InitialSurfacing || mode == Mode::ReSurfacing || mode == Mode::End) && IsAtWork();
}

// --- The tutorial ---

void FtueModPieceGameplayModel::SetPending() { ServiceRef<User>()->Tutorials().ResetCompletion(TutorialId()); }

// The tutorial's completion mark serves as a switch: completed means that nothing is due, and
// SetPending clears the mark. The check avoids marking it twice.
void FtueModPieceGameplayModel::Silence() {
    Tutorials &tutorials = ServiceRef<User>()->Tutorials();
    if (!tutorials.HasCompleted(TutorialId()))
        tutorials.MarkCompleted(TutorialId());
}

// Storing the name alone shows nothing, because the tutorial may have been silenced when the
// previous piece was shown. So the mark is cleared as well.
void FtueModPieceGameplayModel::ShowNext(std::string_view next) {
    SetNextFtue(next);
    SetPending();
}

// Moves to End, where the guide stays until CheckAdvanceToNextFtueMode sees one of these two
// bookends. Which one depends on whether the player is in a level with the new gameplay.
void FtueModPieceGameplayModel::ShowEndBookend() {
    SetFtueMode(Mode::End);
    ShowNext(LevelUtil::IsInLevelNewGameplay() ? Popup::END_EVENT : Popup::FORCE_END_EVENT);
}

// Ends the guide without a closing popup.
void FtueModPieceGameplayModel::SetFtueAsDone() {
    SetFtueMode(Mode::Done);
    SetNextFtue("");
    Silence();
}

// --- A level begins ---

void FtueModPieceGameplayModel::OnLevelLoadComplete() {
    // Both members describe a single level. The collector may be null, and CheckProgress then
    // counts nothing.
    tutorialsShown.clear();
    boardStatsCollector = Services::Container().ResolveOpt<IBoardStatsCollector>();
    const std::string mode = FtueMode();
    // The handlers for the end of a level remove themselves in the same way when they next run in
    // this mode.
    if (mode == Mode::Done) {
        Silence();
        EventService().RemoveEventHandler<LevelLoadComplete>(this, &FtueModPieceGameplayModel::OnLevelLoadComplete);
        return;
    }
    const bool isAtWork = IsAtWork();
    // The mode stays None, so each later level tries again.
    if (mode == Mode::None && !isAtWork)
        return Silence();
    // None implies isAtWork here, because the other case has just returned. An empty stored mode
    // is treated like None. With newBehavior the first configured piece comes next, otherwise the
    // start popup.
    if (mode == Mode::None || (mode.empty() && isAtWork)) {
        SetFtueMode(Mode::InitialSurfacing);
        return ShowNext(NewBehavior() ? FirstSurfacing() : std::string(Popup::START_EVENT));
    }
    if (mode == Mode::InitialSurfacing && isAtWork)
        GoOnSurfacing();
    else if (NewBehavior())
        BeginLevelWithNewBehavior(mode, isAtWork);
    else
        BeginLevelWithBookends(mode, isAtWork);
}

// End is entered only while newBehavior is off, so finding it here means that the setting has
// changed since; the guide then finishes without the popup. InitialSurfacing away from a suitable
// level is left as it is and goes on later.
void FtueModPieceGameplayModel::BeginLevelWithNewBehavior(std::string_view mode, bool isAtWork) {
    if (mode == Mode::End || (mode == Mode::ReSurfacing && !isAtWork))
        SetFtueAsDone();
}

void FtueModPieceGameplayModel::BeginLevelWithBookends(std::string_view mode, bool isAtWork) {
    if (mode == Mode::End) {
        // Makes the closing popup due at every load until it has been shown. If the stored name
        // isn't an end bookend, ShowEndBookend chooses one.
        SetPending();
        if (NextFtue() != Popup::END_EVENT && NextFtue() != Popup::FORCE_END_EVENT)
            ShowEndBookend();
    } else if (!isAtWork && (mode == Mode::InitialSurfacing || mode == Mode::ReSurfacing)) {
        // The player has left the levels where the guide works, so it closes early, whatever
        // pieces remain.
        ShowEndBookend();
    }
}

// Lets the tutorial run in this level, if there is something left to explain.
void FtueModPieceGameplayModel::GoOnSurfacing() {
    if (NextFtue().empty())
        ShowNext(FirstSurfacing());
    // The stored name may have dropped out of the configured order. Then the tutorial isn't made
    // due for it.
    if (IsValidSurfacing(NextFtue()))
        SetPending();
}

// The start popup isn't part of the configured order, so it is accepted separately.
bool FtueModPieceGameplayModel::IsValidSurfacing(std::string_view next) const {
    return next == Popup::START_EVENT || std::ranges::any_of(SurfacingOrderConfig(), [&](const Value &piece) {
               return piece.IsText() && piece.AsText() == next;
           });
}

std::string FtueModPieceGameplayModel::FirstSurfacing() const {
    const std::vector<Value> order = SurfacingOrderConfig();
    return order.empty() || !order.front().IsText() ? std::string() : std::string(order.front().AsText());
}

// With the order bee, bomb, cake, the bomb gives the cake, and the cake gives an empty text. A
// name that isn't found also gives an empty text, which CheckInitialSurfacing takes as the end of
// the first round. The first match counts, so a name listed twice leads back to what followed its
// first place.
std::string FtueModPieceGameplayModel::OnNextSurfacing() const {
    const std::vector<Value> order = SurfacingOrderConfig();
    const std::string present = NextFtue();
    // Written as index + 1 < size because size() - 1 would wrap around for an empty order.
    for (size_t index = 0; index + 1 < order.size(); ++index) {
        if (order[index].IsText() && order[index].AsText() == present && order[index + 1].IsText())
            return std::string(order[index + 1].AsText());
    }
    return {};
}

// --- A piece is explained ---

void FtueModPieceGameplayModel::SetTutorialsShown(const std::string &piece) {
    // Has to come before CheckInitialSurfacing, which may make the tutorial due again for the
    // following piece. Silencing afterwards would cancel that.
    Silence();
    if (piece.empty())
        return;
    const std::string mode = FtueMode();
    // In InitialSurfacing a piece P is kept as "InitialSurfacing.P", without a mode just as "P". A
    // repeat within the level is not added again.
    const std::string shown = mode.empty() ? piece : Format("{0}.{1}", mode, piece);
    if (std::ranges::find(tutorialsShown, shown) == tutorialsShown.end())
        tutorialsShown.push_back(shown);
}

// Explaining a piece starts its count of levels without a tap anew; the count in NoTaps() is left
// alone. Bookends and empty names are passed over silently.
void FtueModPieceGameplayModel::ResetTappableLevelAttempt(const std::string &name) {
    if (const Piece *piece = Piece::Find(name))
        (LevelAttempts().*piece->setCount)(0);
    else if (!name.empty() && !IsBookend(name))
        ReportPieceError(Format("ResetTappableLevelAttempt tappable piece failed - Invalid ftue type [{0}]", name));
}

int32_t FtueModPieceGameplayModel::Resurfaced(const Piece &piece) const {
    return GetStateData<int32_t>(piece.resurfacedKey, 0);
}

// Counts a repeated explanation towards ResurfaceMax(). It must run before CheckInitialSurfacing:
// that call may switch to ReSurfacing, and the last piece of the first round would then be counted
// as a repeat.
void FtueModPieceGameplayModel::CheckResurfacing(const std::string &name) {
    if (FtueMode() != Mode::ReSurfacing)
        return;
    if (const Piece *piece = Piece::Find(name))
        SetStateData(piece->resurfacedKey, Resurfaced(*piece) + 1);
    else
        ReportPieceError(Format("CheckResurfacing tappable piece failed - Invalid ftue type [{0}]", name));
}

void FtueModPieceGameplayModel::CheckInitialSurfacing() {
    if (FtueMode() != Mode::InitialSurfacing)
        return;
    // Nothing or only the start popup has been shown so far, so the first piece follows. Without a
    // configured order there is nothing to explain, and the guide ends.
    if (const std::string present = NextFtue(); present.empty() || present == Popup::START_EVENT) {
        if (!SurfacingOrderConfig().empty())
            return ShowNext(FirstSurfacing());
        ReportPieceError("SurfacingOrder not defined in Config!");
        SetFtueMode(Mode::Done);
        return Silence();
    }
    if (const std::string next = OnNextSurfacing(); !next.empty())
        return ShowNext(next);
    // The first round is over. All counters go to 0 so that neglect is measured from here on, and
    // nothing is due until CheckReSurface picks a piece.
    SetFtueMode(Mode::ReSurfacing);
    for (const Piece &piece : Piece::all) {
        (LevelAttempts().*piece.setCount)(0);
        (NoTaps().*piece.setCount)(0);
        SetStateData(piece.resurfacedKey, 0);
    }
    Silence();
}

// The closing popup is being shown, so the guide is done. Silence isn't needed, as
// SetTutorialsShown has called it earlier in the sequence.
void FtueModPieceGameplayModel::CheckAdvanceToNextFtueMode() {
    if (NextFtue() != Popup::END_EVENT && NextFtue() != Popup::FORCE_END_EVENT)
        return;
    SetFtueMode(Mode::Done);
    SetNextFtue("");
}

// --- A level ends ---

void FtueModPieceGameplayModel::OnLevelPreWin() {
    if (FtueMode() != Mode::Done)
        return CheckProgress();
    EventService().RemoveEventHandler<LevelPreWinEvent>(this, &FtueModPieceGameplayModel::OnLevelPreWin);
}

void FtueModPieceGameplayModel::OnLevelLoseOrQuit() {
    if (FtueMode() != Mode::Done)
        return CheckProgress();
    // The handler was added for both events, so both entries are removed, whichever event came
    // first.
    EventService().RemoveEventHandler<LevelLoseEvent>(this, &FtueModPieceGameplayModel::OnLevelLoseOrQuit);
    EventService().RemoveEventHandler<LevelQuitEvent>(this, &FtueModPieceGameplayModel::OnLevelLoseOrQuit);
}

void FtueModPieceGameplayModel::CheckProgress() {
    if (!IsAtWork())
        return;
    // Maps a piece's name to the list of block names that count as this piece. A kind without such
    // a list keeps its counters unchanged.
    const Dictionary tappable = ConfigData<Dictionary>("tappable", nullptr);
    for (const Piece &piece : Piece::all) {
        const Value *names = tappable ? tappable.Find(piece.name) : nullptr;
        if (boardStatsCollector && names && names->IsList() && !names->AsList().IsEmpty())
            CountNeglected(piece, names->AsList());
    }
    // Levels in other modes are counted too, but CheckInitialSurfacing clears those counts when
    // ReSurfacing begins.
    if (FtueMode() == Mode::ReSurfacing)
        CheckReSurfacing();
}

void FtueModPieceGameplayModel::CountNeglected(const Piece &piece, const List &blockNames) {
    int32_t tapped = 0;
    int32_t neglected = 0;
    for (const Value &block : blockNames.Items()) {
        const std::string name = Convert<std::string>(block);
        const int32_t taps = boardStatsCollector->GetBlocksTappedByName(name, IBoardStatsCollector::AnyVariant);
        const int32_t spawned = boardStatsCollector->GetBlocksSpawnedByName(name, IBoardStatsCollector::AnyVariant);
        tapped += taps;
        // Used only if tapped stays 0 over all names, so in effect it is the number of spawned
        // blocks.
        neglected += std::max(0, spawned - taps);
    }
    // Say a kind has two block names that spawned 3 and 2 times. Without a tap, attempts rise by 1
    // and noTaps by 5; a single tap on either sets both counters to 0. A level where none spawned
    // still adds 1 to attempts.
    const auto attempts = LevelAttempts();
    const auto noTaps = NoTaps();
    (attempts.*piece.setCount)(tapped > 0 ? 0 : (attempts.*piece.count)() + 1);
    (noTaps.*piece.setCount)(tapped > 0 ? 0 : (noTaps.*piece.count)() + neglected);
}

bool FtueModPieceGameplayModel::CheckReSurface(const Piece &piece) {
    // Either limit is enough. With the defaults of 20 blocks and 5 levels, 3 untapped blocks over
    // 5 levels count as neglect. A piece already explained again 5 times, the default maximum, is
    // turned down all the same.
    const bool isNeglected = (NoTaps().*piece.count)() >= ConfigData<int32_t>(piece.noTapsKey, 20) ||
                             (LevelAttempts().*piece.count)() >= LevelAttemptsTillResurface();
    if (!isNeglected || Resurfaced(piece) >= ResurfaceMax())
        return false;
    ShowNext(piece.name);
    return true;
}

void FtueModPieceGameplayModel::CheckReSurfacing() {
    // nextFtue holds a single name, so the first neglected piece in the configured order wins and
    // the others wait for a later level.
    for (const Piece *piece : resurfacingOrder)
        if (CheckReSurface(*piece))
            break;
    // If this holds, the loop above has picked nothing, since CheckReSurface turns down pieces at
    // the maximum. So the ending doesn't overwrite a piece that was just chosen.
    const bool isOver =
        std::ranges::all_of(Piece::all, [this](const Piece &piece) { return Resurfaced(piece) >= ResurfaceMax(); });
    if (isOver && NewBehavior())
        SetFtueAsDone();
    else if (isOver)
        ShowEndBookend();
}

void FtueModPieceGameplayModel::Describe(TypeDescription<FtueModPieceGameplayModel> type) {
    type.Base<BaseTBAchievementModel>().Interface<IFtueModPieceGameplayModel>();
}
DESCRIBED_TYPE(FtueModPieceGameplayModel, "Tarrowby.FtueModPieceGameplayModel")

}
