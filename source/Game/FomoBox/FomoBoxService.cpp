/*
 * Carries a reward box through its life: drawn when a level loads, earned once enough pieces are
 * broken, added to the player's saved boxes, run on a timer, then opened free or for coins. Level
 * events and score callbacks drive the first half through potentialBox, level and earnedBoxData,
 * which this service holds itself. Calls such as TryStartBoxTimer and TryPayToOpenBox drive the
 * second half on the player's FomoBoxData. Boxes are addressed by their position in the owned
 * list, so the current index and the guide index must be corrected whenever a box is removed. The
 * Try methods refuse by returning false, with out parameters for a bad clock, a lost connection or
 * missing coins.
 */
#include "Game/FomoBox/FomoBoxService.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Coordinators/InLevelProgressCoordinators.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/TaskEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/FomoBox/FomoBoxConfig.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/FomoBoxData.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardKeys.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

template <typename... Arguments>
static void ReportBoxError(std::string_view message, const Arguments &...arguments) {
    Services::GetLogger<FomoBoxService>().Error(message, arguments...);
}

static std::string IdOrNull(const std::optional<std::string> &id) { return id.value_or("null"); }

// A missing id becomes the word "null", so a box of tier "2" without an instance id ends in
// "_tier2_instancenull". TryPayToOpenBox reads this id back from the reward source for its
// purchase event.
FomoBoxService::FomoBoxRewardContext::FomoBoxRewardContext(const FomoBox &box)
    : id(Format("{0}_tier{1}_instance{2}", ANALYTICS_ID, IdOrNull(box.TierId), IdOrNull(box.InstanceId))) {
    SourceData().context = FallbackRewardContexts::FOMO_BOX;
}

// Looks the config up on each call instead of keeping a reference, as a ConfigChangeEvent can come
// while the service runs.
const FomoBoxConfig &FomoBoxService::Config() { return *Services::Config()->Get<FomoBoxConfig>(); }
FomoBoxData &FomoBoxService::Data() { return *ServiceRef<User>()->GetComponent<FomoBoxData>(); }
int32_t FomoBoxService::OwnedCount() { return int32_t(Data().OwnedBoxes().size()); }
int32_t FomoBoxService::CurrentLevel() { return ServiceRef<User>()->CurrentLevel; }
void FomoBoxService::Save() { ServiceRef<User>()->ApplyChanges(); }
// Neither Save nor RemoveOwnedBox sends this event, so a method that wants listeners to see a
// changed box must call it as well.
void FomoBoxService::TellUpdated() { Services::Event()->Dispatch<FomoBoxesUpdated>(); }

bool FomoBoxService::HasCompleted(std::string_view tutorial) { return ServiceRef<User>()->Tutorials()[tutorial]; }
// Saves too, so callers may change other player data just before and leave the saving to this
// call, as OnPopupFTUECompleted does.
void FomoBoxService::SetCompleted(std::string_view tutorial, bool completed) {
    ServiceRef<User>()->Tutorials().SetCompleted(tutorial, completed);
    Save();
}

// --- Start and reset ---

FomoBoxService::FomoBoxService(const FomoBoxServiceConfig &serviceConfig) : serviceConfig(serviceConfig) {
    Initialize();
    // Initialize runs again on each config change, so a config that switches the feature off takes
    // effect without a restart.
    Services::Event()->AddEventHandler<ConfigChangeEvent>(this, &FomoBoxService::Initialize);
    Services::Event()->AddEventHandler<FeatureService::FeatureStateChangeEvent>(this,
                                                                                &FomoBoxService::OnFeatureStateChange);
}

void FomoBoxService::Initialize() {
    // This flag deletes the player's boxes, unlike the config's Enabled, which merely makes
    // Enabled() false and leaves them stored.
    if (Config().IsSwitchedOff)
        ResetState();
    if (ExplosiveBlockLiveCollectProgressCoordinator *coordinator = serviceConfig.progressCoordinator.Get()) {
        // Drops the earlier subscriptions first, because Initialize can run many times and a score
        // should not be handled twice.
        coordinator->UnsubscribeFromScoreUpdates();
        coordinator->UnsubscribeFromTempScoreUpdates();
        coordinator->SubscribeToScoreUpdates(0, Delegate(this, &FomoBoxService::OnFinalScore));
        coordinator->SubscribeToTempScoreUpdates(Delegate(this, &FomoBoxService::OnProvisionalScore));
    }
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &FomoBoxService::OnLevelLoadComplete);
    Services::Event()->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &FomoBoxService::OnLevelUnloadComplete);
}

// Removes the player's boxes. Keeps the counts and the completed guides, as the player has been through them.
void FomoBoxService::ResetState() {
    FomoBoxData &data = Data();
    // The index points into the owned list, so it has to go together with the list. -1 stands for
    // no box, and GetBoxAtIndex answers it with null.
    data.SetCurrentBoxIndex(-1);
    data.SetCurrentBoxStartedAt(0);
    data.SetCurrentBoxEndTracked(false);
    data.SetOwnedBoxes({});
    data.SetStartPopupSeen(false);
    Save();
}

// Waits until the feature service is ready, then removes itself, so the layout is requested once.
// The request is needed because TryGetModelBindableObjectWeakRef gives no tracker while the
// feature isn't ready.
void FomoBoxService::OnFeatureStateChange() {
    if (!FeatureServiceReady())
        return;
    Services::Event()->RemoveEventHandler<FeatureService::FeatureStateChangeEvent>(
        this, &FomoBoxService::OnFeatureStateChange);
    ModelBindableObjectManager::RequestUpdateLayout(BindableObjectLocation::PLAY_BUTTON_MAP_TRACKERS);
}

// --- Availability ---

int32_t FomoBoxService::Priority() const { return Config().Priority; }

// Owning a box is enough in place of being able to get new ones, so players can still open what
// they have after new boxes are turned off. The start time must have passed, and the unlocked
// level may equal MinLevel.
bool FomoBoxService::Enabled() const {
    const FomoBoxConfig &config = Config();
    return config.Enabled && FeatureServiceReady() && config.StartAt < TimeFormat::NowCached() &&
           ServiceRef<User>()->UnlockedLevel() >= config.MinLevel && (HasBoxes() || CanObtainNewBoxes());
}

// Without a progression manager the player counts as being in the main content, so the side
// content rule can't block the feature.
bool FomoBoxService::EnabledInWorld() const {
    const auto *progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    return (AllowInSideContent() || !progression || !progression->IsSideContentActive()) && Enabled();
}

bool FomoBoxService::FeatureServiceReady() const {
    const ServiceRef<FeatureService> features;
    return features && features->IsBundleOnlyFeatureReady(std::string(FEATURE_NAME), true);
}

// An empty payout table counts as turned off, as there would be nothing to draw from.
bool FomoBoxService::CanEarnNewBoxes() const {
    const FomoBoxConfig &config = Config();
    return config.NewBoxesEnabled && config.BoxPayoutTable.PayoutCount() > 0;
}

// An enabled debug service skips the check. Otherwise the server time must be initialized, the
// clock within the tolerance and the connection up, so being offline also gives false.
// PassesClockCheck tells these cases apart.
bool FomoBoxService::IsClockValid() const {
    if (const ServiceRef<IDebugService> debug; debug && debug->Enabled())
        return true;
    gs::servertime::ServerTime &time = Services::Client()->ServerTime();
    return time.Initialized() && time.IsClockValid(Config().ClockCheatToleranceMs) &&
           ServiceRef<IConnectionService>()->Connected();
}

std::optional<WeakReference>
FomoBoxService::TryGetModelBindableObjectWeakRef(const ModelBindableObjectManager &manager) {
    if (!EnabledInWorld())
        return std::nullopt;
    switch (manager.Location()) {
    case BindableObjectLocation::PLAY_BUTTON_MAP_TRACKERS:
        return serviceConfig.HudTrackerWeakRef;
    case BindableObjectLocation::LEVEL_CANVAS_PORTRAIT_CHEF_METER:
    case BindableObjectLocation::LEVEL_CANVAS_LANDSCAPE_CHEF_METER:
        // The meter is offered only while there is a box to earn and its fill has not been shown.
        // StorePotentialBox clears potentialBox, which also ends the offer.
        return potentialBox && !level.fillShown ? std::optional(serviceConfig.InLevelMeterWeakRef) : std::nullopt;
    default:
        return std::nullopt;
    }
}

// --- The inventory ---

std::vector<const FomoBox *> FomoBoxService::OwnedBoxes() const {
    // The pointers lead into the stored list, so don't keep them across a change of that list,
    // such as RemoveOwnedBox.
    std::vector<const FomoBox *> owned;
    for (const FomoBox &box : Data().OwnedBoxes())
        owned.push_back(&box);
    return owned;
}

// Gives null for any index outside the list, including -1, so callers can pass an unset index
// without a check of their own. The pointer leads into the stored list, so copy the box before
// removing it.
const FomoBox *FomoBoxService::GetBoxAtIndex(int32_t boxIndex) const {
    return boxIndex >= 0 && boxIndex < OwnedCount() ? &Data().OwnedBoxes()[size_t(boxIndex)] : nullptr;
}

int32_t FomoBoxService::CurrentBoxIndex() const { return Data().CurrentBoxIndex(); }
int32_t FomoBoxService::FtueBoxIndex() const { return Data().FtueBoxIndex(); }
int32_t FomoBoxService::LifetimeOwnedBoxes() const { return Data().LifetimeOwnedBoxes(); }
int32_t FomoBoxService::LastObtainedBoxLevel() const { return Data().LastObtainedBoxLevel(); }
int32_t FomoBoxService::CurrentBoxStreak() const { return Data().CurrentBoxStreak(); }

// With no running box the end is 0, which lies before now, so the result is 0. A box of 3600
// seconds started at 1000 has 600 left at 4000 and 0 from 4600 on.
int64_t FomoBoxService::CurrentBoxTimeLeft() const {
    const FomoBox *box = CurrentBox();
    const int64_t end = box ? Data().CurrentBoxStartedAt() + box->DurationSeconds : 0;
    return std::max<int64_t>(0, end - TimeFormat::NowCached());
}

// Adds at the end, so the indexes of the other boxes stay right. It doesn't save; the caller does
// that after its other changes.
void FomoBoxService::AppendBox(FomoBox box) {
    std::vector<FomoBox> boxes = Data().OwnedBoxes();
    boxes.push_back(std::move(box));
    Data().SetOwnedBoxes(boxes);
}

// Keeps the current index and the guide index on the same boxes when the list closes up. With
// three boxes, current 2 and guide 0, removing box 0 gives current 1 and guide -1. An index out of
// range changes nothing. It saves but sends no update event.
void FomoBoxService::RemoveOwnedBox(int32_t boxIndex) {
    if (!GetBoxAtIndex(boxIndex))
        return;
    FomoBoxData &data = Data();
    // Removing the running box also clears its timer, so that no start time is left behind for a
    // box that is gone.
    if (boxIndex == data.CurrentBoxIndex()) {
        data.SetCurrentBoxIndex(-1);
        data.SetCurrentBoxStartedAt(0);
        data.SetCurrentBoxEndTracked(false);
    } else if (boxIndex < data.CurrentBoxIndex())
        data.SetCurrentBoxIndex(data.CurrentBoxIndex() - 1);
    if (boxIndex == data.FtueBoxIndex())
        data.SetFtueBoxIndex(-1);
    else if (boxIndex < data.FtueBoxIndex())
        data.SetFtueBoxIndex(data.FtueBoxIndex() - 1);

    std::vector<FomoBox> boxes = data.OwnedBoxes();
    boxes.erase(boxes.begin() + boxIndex);
    data.SetOwnedBoxes(boxes);
    Save();
}

// --- Prices ---

int32_t FomoBoxService::GetOpenCostForBoxTime(int64_t seconds) const {
    const FomoBoxConfig &config = Config();
    // Rounds up twice, first to whole minutes and then to whole coins. At 0.5 coins a minute, 301
    // seconds count as 6 minutes and cost 3. The cost is at least 1, even for 0 seconds.
    const float minutes = std::ceil(float(seconds) / 60);
    const int32_t cost = std::max(1, int32_t(std::ceil(minutes * config.OpenCostPerMinuteLeft)));
    // A MaxOpenCost below 1 means that there is no upper limit.
    return config.MaxOpenCost >= 1 ? std::min(cost, config.MaxOpenCost) : cost;
}

// The running box is priced by the time it has left, another box by its full duration. An index
// without a box costs 0, through the null case of GetFullOpenCostForBox.
int32_t FomoBoxService::GetOpenCostForBoxIndex(int32_t boxIndex) const {
    const FomoBox *box = GetBoxAtIndex(boxIndex);
    return box && boxIndex == CurrentBoxIndex() ? GetOpenCostForBoxTime(CurrentBoxTimeLeft())
                                                : GetFullOpenCostForBox(box);
}

int32_t FomoBoxService::GetFullOpenCostForBox(const FomoBox *box) const {
    return box ? GetOpenCostForBoxTime(box->DurationSeconds) : 0;
}

// --- Timer and opening ---

bool FomoBoxService::PassesClockCheck(std::string_view refusal, int32_t boxIndex, bool &clockCheckFailed,
                                      bool &offline) const {
    // The guide's box passes without a check, so the guide can go on with no connection or with a
    // wrong clock.
    if (boxIndex == FtueBoxIndex() || IsClockValid())
        return true;
    // Exactly one of the two flags is set on a refusal. Being offline goes first, since
    // IsClockValid fails then whatever the clock shows, and it is not logged.
    offline = !ServiceRef<IConnectionService>()->Connected();
    clockCheckFailed = !offline;
    if (clockCheckFailed)
        Services::GetLogger<FomoBoxService>().Warn(refusal, boxIndex);
    return false;
}

// Starts the timer of one box, and refuses while another is current. A box whose time is up still
// counts as current until it is opened or removed, so it blocks the next one. Both flags stay
// false when the refusal has another reason.
bool FomoBoxService::TryStartBoxTimer(int32_t boxIndex, bool &clockCheckFailed, bool &offline) {
    clockCheckFailed = offline = false;
    if (!PassesClockCheck("Tried to start box {0} timer but clock is not valid", boxIndex, clockCheckFailed, offline))
        return false;
    if (const FomoBox *running = CurrentBox()) {
        ReportBoxError("Tried to start box {0} but active box instance {1} at index {2} already exists", boxIndex,
                       IdOrNull(running->InstanceId), CurrentBoxIndex());
        return false;
    }
    const FomoBox *box = GetBoxAtIndex(boxIndex);
    if (!box) {
        ReportBoxError("Tried to start null box at index {0}", boxIndex);
        return false;
    }
    // The index and start time must be set before TrackTaskUpdate runs, as it reads them to
    // describe the running box.
    Data().SetCurrentBoxIndex(boxIndex);
    Data().SetCurrentBoxStartedAt(TimeFormat::NowCached());
    // Lets OnBoxTimerEnd report the end of this new run, even if an earlier one was reported.
    Data().SetCurrentBoxEndTracked(false);
    Save();
    TellUpdated();
    TrackTaskUpdate("timer_start", *box);
    return true;
}

// The common last step of the free and the paid way. It checks neither clock, time nor price, so
// callers must do that first. It saves through RemoveOwnedBox.
bool FomoBoxService::TryOpenBox(int32_t boxIndex, RewardSource &rewardSource) {
    const FomoBox *owned = GetBoxAtIndex(boxIndex);
    if (!owned) {
        ReportBoxError("Tried to open null box with index: {0}", boxIndex);
        return false;
    }
    // A copy, as RemoveOwnedBox takes the entry out of the list while the box is still needed.
    FomoBox box = *owned;
    const std::string tier = IdOrNull(box.TierId), instance = IdOrNull(box.InstanceId);
    RewardModels rewards = box.Open();
    // A box with nothing inside is removed, or it would stay in the list and fail again at each
    // try.
    if (rewards.empty()) {
        ReportBoxError("Fomo Box tier{0}instance{1} at index {2} had no rewards inside, deleting box.", tier, instance,
                       boxIndex);
        RemoveOwnedBox(boxIndex);
        TellUpdated();
        return false;
    }
    // Set before the rewards are applied, because ApplyAll is given this source. The caller gets
    // the same object back.
    rewardSource = std::make_shared<FomoBoxRewardContext>(box);
    // A reward without a key is dropped and reported, and the others are still paid.
    if (std::erase_if(rewards, [](const RewardModel &reward) { return reward.Key.empty(); }) > 0)
        ReportBoxError("Fomo Box reward for instance tier{0}instance{1} at index {2} was null", tier, instance,
                       boxIndex);
    PaidOnce::Pay(PaidOnce::PRIZE, box.InstanceId.value_or(""),
                  [&] { ServiceRef<IRewardService>()->ApplyAll(rewards, rewardSource.get()); });
    RemoveOwnedBox(boxIndex);
    TellUpdated();
    return true;
}

// Opens the running box without a price once CanCurrentBoxBeOpened allows it. A false result with
// both flags unset means that the box can't be opened yet or that opening failed.
bool FomoBoxService::TryOpenCurrentBox(RewardSource &rewardSource, bool &clockCheckFailed, bool &offline) {
    rewardSource = nullptr;
    clockCheckFailed = offline = false;
    const int32_t boxIndex = CurrentBoxIndex();
    if (!PassesClockCheck("Tried to open current box {0} but clock is not valid", boxIndex, clockCheckFailed, offline))
        return false;
    if (!CanCurrentBoxBeOpened())
        return false;
    // Copied because TryOpenBox removes the box, and the tracking below still has to describe it.
    const FomoBox box = *CurrentBox();
    if (!TryOpenBox(boxIndex, rewardSource))
        return false;
    // Comes after the removal, so the event carries the count without this box and reports no
    // active timer.
    TrackTaskUpdate("box_open", box, {{"activeBox_openMethod", "free"}});
    return true;
}

// Opens a box early for coins, whether its timer runs or was never started. The order is clock,
// box, price, coins, time left, and only then the opening, so a refusal leaves coins and box as
// they were.
bool FomoBoxService::TryPayToOpenBox(int32_t boxIndex, RewardSource &rewardSource, int32_t &coinsNeeded,
                                     bool &clockCheckFailed, bool &offline) {
    rewardSource = nullptr;
    coinsNeeded = 0;
    clockCheckFailed = offline = false;
    // Only the running box needs a valid clock here, since its price depends on the time left.
    // Another box costs the price of its full duration.
    const bool isRunning = boxIndex == CurrentBoxIndex();
    if (isRunning && !PassesClockCheck("Tried to pay to open current box {0} but clock is not valid", boxIndex,
                                       clockCheckFailed, offline))
        return false;
    const FomoBox *owned = GetBoxAtIndex(boxIndex);
    if (!owned) {
        ReportBoxError("Tried to pay to open null box with index: {0}", boxIndex);
        return false;
    }
    // The guide's box is free, so a player without coins can finish the guide.
    const int32_t price = boxIndex == FtueBoxIndex() ? 0 : GetOpenCostForBoxIndex(boxIndex);
    ICurrency &coins = *ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS);
    if (coins.Quantity() < price) {
        // The shortfall, not the price: a price of 30 with 12 coins gives 18.
        coinsNeeded = price - coins.Quantity();
        return false;
    }
    // A box whose time is up is opened without a price by TryOpenCurrentBox. Without this check,
    // the minimum price of 1 would be charged for it.
    if (isRunning && CurrentBoxTimeLeft() == 0) {
        ReportBoxError("Tried to pay to open current box but there's no time remaining anyways");
        return false;
    }
    // Read before the opening, which removes the box and with it the timer that this value comes
    // from.
    const int64_t timeLeft = isRunning ? CurrentBoxTimeLeft() : owned->DurationSeconds;
    const FomoBox box = *owned;
    // The coins are taken only after this succeeds, so a box that turns out to be empty costs
    // nothing.
    if (!TryOpenBox(boxIndex, rewardSource))
        return false;
    // Pays the price only once, even if another device opens the same box, too.
    PaidOnce::Pay(PaidOnce::PRIZE, box.InstanceId ? *box.InstanceId + "/price" : "", [&] { coins.Consume(price); });
    // TryOpenBox saved before the coins were taken, so the new balance needs a save of its own.
    Save();

    TBGameItemBuyEvent bought;
    bought.Currency = Store::Currencies::COINS;
    bought.Amount = price;
    bought.ItemID = bought.BundleID = bought.PlacementID = rewardSource->Id().value_or("");
    bought.LegacyItemID = "";
    bought.ItemQuantity = 1;
    bought.Source = ANALYTICS_ID;
    bought.IsImmediate = true;
    Services::Event()->Dispatch(bought);
    TrackTaskUpdate("box_open", box,
                    {{"activeBox_openMethod", "coins"},
                     {"activeBox_coinAmount", ToText(price)},
                     {"activeBox_timeleft", ToText(timeLeft)}});
    return true;
}

// Can be called repeatedly after the time is up. The stored flag lets one event through for each
// run of the timer.
void FomoBoxService::OnBoxTimerEnd() {
    const FomoBox *box = CurrentBox();
    if (!box || Data().CurrentBoxEndTracked())
        return;
    TrackTaskUpdate("timer_end", *box);
    Data().SetCurrentBoxEndTracked(true);
    Save();
}

// --- Box of the level ---

void FomoBoxService::OnLevelLoadComplete(const MatchGame::LevelLoadComplete &event) {
    // Cleared here and not when the level unloads, so GetRoundEndTrackingData still has the last
    // level's result after the unload.
    earnedBoxData.reset();
    // Levels on the second engine's boards earn no box: these boards have no end of a move, so nobody counts the pieces
    // that a move breaks.
    if (event.newEngine || !EnabledInWorld())
        return;
    // Must come before the layout requests below, which offer the meter only if there is a
    // potential box.
    TryGeneratePotentialBox();
    level = {};
    if (!potentialBox)
        return;
    // Worked out once and kept for the level, so the goal doesn't move while the streak changes.
    potentialBoxMinBrokenPieces = GetPotentialBoxMinBrokenPieces();
    // Remembers the streak from before the level. OnLevelMoveConsume compares against it, and
    // EarnPotentialBox counts on from it.
    Data().PreviousBoxStreak = CurrentBoxStreak();
    ListenToLevel(true);
    ModelBindableObjectManager::RequestUpdateLayout(BindableObjectLocation::LEVEL_CANVAS_PORTRAIT_CHEF_METER);
    ModelBindableObjectManager::RequestUpdateLayout(BindableObjectLocation::LEVEL_CANVAS_LANDSCAPE_CHEF_METER);
}

// Keeps a box that is already waiting. Draws none if the last box was stored at the player's
// current level, so replaying that level doesn't bring a second one.
void FomoBoxService::TryGeneratePotentialBox() {
    if (potentialBox || !CanEarnNewBoxes() || LastObtainedBoxLevel() == CurrentLevel())
        return;
    const FomoBoxConfig &config = Config();
    const bool isFtueBox = config.FtueEnabled && !HasCompleted(POPUP_FTUE_NAME);
    // Until the popup guide is completed, the config's own guide box goes first. If the config has
    // none, a drawn box takes its part and is marked in the same way below.
    if (isFtueBox && config.FtueBox)
        potentialBox.emplace().FromObject(config.FtueBox->ToObject());
    else
        potentialBox = GenerateBox();
    if (potentialBox)
        potentialBox->IsFtueBox = isFtueBox;
}

// Copies the drawn entry through its object form, so that setting an id or the guide mark later
// doesn't touch the payout table. An empty draw gives no box.
std::optional<FomoBox> FomoBoxService::GenerateBox() {
    const FomoBox *drawn = Services::Config()->Get<FomoBoxConfig>()->BoxPayoutTable.GetNextPayout(true);
    std::optional<FomoBox> box;
    if (drawn)
        box.emplace().FromObject(drawn->ToObject());
    return box;
}

// Gives -1 if the level manager, controller or board isn't there.
// CalculateMinBrokenPiecesForMoveCount takes that as invalid and falls back to 1 piece.
int32_t FomoBoxService::GetLevelMoveCount(bool suppressErrors) {
    const auto fail = [&](std::string_view message) {
        if (!suppressErrors)
            ReportBoxError(message);
        return -1;
    };
    const ServiceRef<MatchGame::ILevelManager> levels;
    if (!levels)
        return fail("LevelManager is null.");
    MatchGame::IBoardController *controller = levels->GetBoardController();
    if (!controller)
        return fail("BoardController is null.");
    const MatchGame::BoardController *board = controller->CurrentBoard();
    return board ? board->GetSimulator().InitialMoveCount() : fail("Simulator is null.");
}

// The result is moves to the power of InputA, times e to the power of InputB times the adjustment,
// rounded up. With InputA 1, InputB 0.5, 20 moves and an adjustment of 1, this is 20 * 1.6487 =
// 32.97, so 33 pieces. The check for at least 1 move also keeps the logarithm defined.
int32_t FomoBoxService::CalculateMinBrokenPiecesForMoveCount(int32_t moveCount, bool suppressErrors) {
    if (moveCount < 1) {
        if (!suppressErrors)
            ReportBoxError("Level move count was invalid. Using fallback req of 1 piece.");
        return 1;
    }
    const FomoBoxConfig &config = Config();
    const int32_t streak = Data().CurrentBoxStreak();
    // The sign of the streak picks the rate, and the streak is also the exponent. At a rate of
    // 0.1, a streak of 2 gives 1.21 and one of -2 gives about 0.83. A streak of 0 gives 1,
    // whatever the rate.
    const float rate = streak < 0 ? config.PieceThresholdAdjustmentNegative : config.PieceThresholdAdjustmentPositive;
    // The upper limit is applied first and the lower one last, so the lower one wins if the config
    // has them crossed.
    const float adjustment = std::max(config.MinPieceThresholdAdjustment,
                                      std::min(std::pow(1 + rate, float(streak)), config.MaxPieceThresholdAdjustment));
    const float pieces =
        std::exp(config.PieceThresholdInputA * std::log(float(moveCount)) + config.PieceThresholdInputB * adjustment);
    // The limit is more pieces than any board has, and fits into an int32_t.
    return int32_t(std::ceil(std::min(pieces, 1e6f)));
}

// Switched on only for a level that has a box to earn, and off at the unload.
void FomoBoxService::ListenToLevel(bool listens) {
    if (!listens)
        return handlers.Remove();
    handlers.Add<MatchGame::LevelMoveConsume>(this, &FomoBoxService::OnLevelMoveConsume);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &FomoBoxService::OnLevelPreWin);
}

// Drops a box that was not stored, so the next level draws its own. earnedBoxData stays for the
// tracking at the end of the round.
void FomoBoxService::OnLevelUnloadComplete() {
    potentialBox.reset();
    level = {};
    // Forgets that a guide was still running when the level ended, so that it is shown again.
    inLevelFtuePlaying = false;
    ListenToLevel(false);
}

// At a level's first move, counts it as a level without a box. Earning its box takes that back.
void FomoBoxService::OnLevelMoveConsume() {
    // Removes itself, so later moves of the level don't lower the streak again.
    Services::Event()->RemoveEventHandler<MatchGame::LevelMoveConsume>(this, &FomoBoxService::OnLevelMoveConsume);
    FomoBoxData &data = Data();
    // A streak that has moved since the level loaded means that the box was already earned, and
    // that gain must stand.
    if (data.CurrentBoxStreak() != data.PreviousBoxStreak)
        return;
    // A streak of 3 falls straight to -1, while -1 goes on to -2.
    data.SetCurrentBoxStreak(std::min(data.CurrentBoxStreak() - 1, -1));
    Save();
}

// Stores a box that was earned but had to wait for the win, because the config doesn't keep boxes
// from lost levels. The flag is cleared as it is read, so a second event stores nothing.
void FomoBoxService::OnLevelPreWin() {
    if (!std::exchange(level.pendingStorage, false))
        return;
    StorePotentialBox();
    level.obtained = true;
}

// Takes scores that are still being counted. Below the goal they send progress only; at the goal
// the box is earned at once, without waiting for the final score.
void FomoBoxService::OnProvisionalScore(int32_t score) {
    if (!CanEarnPotentialBox())
        return;
    if (score < potentialBoxMinBrokenPieces) {
        FomoBoxEarnAttemptProgress progress;
        progress.CurrentScore = score;
        return Services::Event()->Dispatch(progress);
    }
    EarnPotentialBox(score, true);
    FomoBoxEarnAttemptComplete complete;
    complete.FinalScore = score;
    complete.EarnSuccess = true;
    Services::Event()->Dispatch(complete);
}

void FomoBoxService::OnFinalScore(int32_t score) {
    // Must come before the check below, as the box may already be earned. If it was earned at a
    // provisional 40 and the final score is 47, the tracking data gets 47.
    if (earnedBoxData && std::exchange(earnedBoxData->AwaitingFinalBrokenPieces, false))
        earnedBoxData->BrokenPieces = score;
    if (!CanEarnPotentialBox())
        return;
    if (score >= potentialBoxMinBrokenPieces)
        EarnPotentialBox(score, false);
    // Sent for a missed goal as well, so listeners learn that the attempt is over. EarnSuccess
    // tells the two apart.
    FomoBoxEarnAttemptComplete complete;
    complete.FinalScore = score;
    complete.EarnSuccess = level.earned;
    Services::Event()->Dispatch(complete);
}

// Decides what becomes of an earned box: forfeited if the inventory is full, stored at once if
// boxes survive a loss, or else left for OnLevelPreWin.
void FomoBoxService::EarnPotentialBox(int32_t score, bool isProvisional) {
    level.earned = true;
    // Filled before StorePotentialBox runs, which completes the id in it, marks it as added and
    // then clears potentialBox. The last value marks a provisional score that OnFinalScore has to
    // replace.
    earnedBoxData = {potentialBoxMinBrokenPieces,           score, potentialBox->TierId.value_or(""),
                     potentialBox->InstanceId.value_or(""), false, isProvisional};
    if (!CanFitNewBoxInInventory())
        TrackTaskUpdate("box_forfeit", *potentialBox);
    else if (Config().KeepNewBoxOnLevelLoss)
        StorePotentialBox();
    else
        level.pendingStorage = true;
    // Counts on from the streak before the level, which undoes the loss noted at the first move.
    // From 2 it goes to 3, and from -2 straight to 1. A forfeited box counts, too.
    Data().SetCurrentBoxStreak(std::max(Data().PreviousBoxStreak + 1, 1));
    Save();
}

// Moves potentialBox into the saved list, so there must be one when this is called. The id is set
// before the copy is appended, and potentialBox is cleared last because the tracking still reads
// it.
void FomoBoxService::StorePotentialBox() {
    FomoBoxData &data = Data();
    // The time makes the id unique: another device may have earned a box with the same number.
    potentialBox->InstanceId = Format("{0}-{1}", data.LifetimeOwnedBoxes(), TimeFormat::NowCached());
    if (earnedBoxData) {
        earnedBoxData->BoxId = *potentialBox->InstanceId;
        earnedBoxData->AddedToInventory = true;
    }
    AppendBox(*potentialBox);
    data.SetLifetimeOwnedBoxes(data.LifetimeOwnedBoxes() + 1);
    // Works only after AppendBox, when the new box is the last one in the list.
    if (potentialBox->IsFtueBox)
        data.SetFtueBoxIndex(OwnedCount() - 1);
    // Stops TryGeneratePotentialBox from drawing another box while the player stays at this level.
    data.SetLastObtainedBoxLevel(CurrentLevel());
    Save();
    level.obtained = true;
    TrackTaskUpdate("box_earn", *potentialBox);
    potentialBox.reset();
}

// --- Guides ---

bool FomoBoxService::CanShowInLevelFTUE() const {
    return !inLevelFtuePlaying && EnabledInWorld() && Config().FtueEnabled && !HasCompleted(IN_LEVEL_FTUE_NAME);
}

void FomoBoxService::OnInLevelFTUECompleted() {
    inLevelFtuePlaying = false;
    SetCompleted(IN_LEVEL_FTUE_NAME, true);
}

// Besides the usual conditions, the guide needs a box of its own to point at and no started timer,
// so it begins from an untouched state.
bool FomoBoxService::CanShowPopupFTUE() const {
    return !popupFtuePlaying && EnabledInWorld() && Config().FtueEnabled && !HasCompleted(POPUP_FTUE_NAME) &&
           HasBoxes() && Data().CurrentBoxStartedAt() <= 0 && FtueBoxIndex() >= 0;
}

void FomoBoxService::OnPopupFTUECompleted() {
    popupFtuePlaying = false;
    // Ends the special treatment of the guide's box: from now on it has a price and needs a valid
    // clock. SetCompleted saves this change.
    Data().SetFtueBoxIndex(-1);
    SetCompleted(POPUP_FTUE_NAME, true);
}

// --- Popups that come by themselves ---

bool FomoBoxService::CanSurfaceMainPopupPostWin() {
    return EnabledInWorld() && (level.earned || Config().AlwaysDisplayPostLevel);
}

// After a loss, an earned box counts only if the config lets it survive, as otherwise there is no
// new box to show.
bool FomoBoxService::CanSurfaceMainPopupPostLose() {
    return EnabledInWorld() && ((level.earned && Config().KeepNewBoxOnLevelLoss) || Config().AlwaysDisplayPostLevel);
}

// Meant for players who are new to the boxes: having completed either guide is enough to leave the
// popup out.
bool FomoBoxService::CanSurfaceStartPopupInMapIdle() {
    return EnabledInWorld() && !Data().StartPopupSeen() && !HasCompleted(IN_LEVEL_FTUE_NAME) &&
           !HasCompleted(POPUP_FTUE_NAME);
}

void FomoBoxService::MarkStartPopupSeen() {
    Data().SetStartPopupSeen(true);
    Save();
}

// --- Reminders ---

double FomoBoxService::ChooseNotificationDelay() const { return Config().ChooseNotificationDelaySeconds; }

// Never below 0. With a cooldown of 3600 seconds and 600 passed, 3000 remain.
int64_t FomoBoxService::RemainingChooseNotificationCooldownSeconds() const {
    const int64_t passed = TimeSince(Data().ChooseNotificationLastShownTs(), TimeFormat::NowCached());
    return std::max<int64_t>(0, Config().ChooseNotificationCooldownSeconds - passed);
}

// Not a plain question: a true answer also notes the time and so starts the cooldown. Ask only
// when the reminder will really be queued, as the next call is refused until the cooldown is over.
bool FomoBoxService::CanQueueChooseNotification() {
    if (!Enabled() || RemainingChooseNotificationCooldownSeconds() > 0 || CurrentBox() || !HasBoxes())
        return false;
    Data().SetChooseNotificationLastShownTs(TimeFormat::NowCached());
    return true;
}

// --- Analytics ---

void FomoBoxService::TrackTaskUpdate(std::string_view step, const FomoBox &actedOn,
                                     const std::map<std::string, std::string> &more) const {
    // Starts from the caller's entries, and a value set below replaces one with the same key. The
    // timerBox_ keys tell of the running box and activeBox_ of the box acted on, which may be the
    // same one.
    std::map<std::string, std::string> data = more;
    const auto describe = [&](const std::string &prefix, const FomoBox &box) {
        if (box.InstanceId)
            data[prefix + "boxID"] = *box.InstanceId;
        if (box.TierId)
            data[prefix + "boxtier"] = *box.TierId;
        data[prefix + "timefull"] = ToText(box.DurationSeconds);
        data[prefix + "coinFull"] = ToText(GetFullOpenCostForBox(&box));
    };
    const int64_t timeLeft = CurrentBoxTimeLeft();
    if (const FomoBox *running = CurrentBox()) {
        describe("timerBox_", *running);
        data["timerBox_timeleft"] = ToText(timeLeft);
    }
    describe("activeBox_", actedOn);
    // Left out at 0 seconds, as GetOpenCostForBoxTime would still give at least 1.
    if (timeLeft > 0)
        data["timerBox_coincurrent"] = ToText(GetOpenCostForBoxTime(timeLeft));
    data["timerBox_timeractive"] = timeLeft > 0 ? "1" : "0";
    data["activeBox_boxcount"] = ToText(OwnedCount());

    GenericTaskUpdateEvent update;
    update.EventId = ANALYTICS_ID;
    update.SubEventId = step;
    update.data = std::move(data);
    Services::Event()->Dispatch(update);
}

// Empty if no box was earned since the last level load. A forfeited box is included, with
// added_to_inventory false.
Dictionary FomoBoxService::GetRoundEndTrackingData() const {
    if (!earnedBoxData)
        return {};
    return {{"pieces_broken", earnedBoxData->BrokenPieces},
            {"pieces_required", earnedBoxData->RequiredPieces},
            {"boxtier", earnedBoxData->BoxTier},
            {"boxid", earnedBoxData->BoxId},
            {"added_to_inventory", earnedBoxData->AddedToInventory}};
}

// --- For developers ---

void FomoBoxService::DebugRemoveAllBoxes() {
    // Unlike ResetState, leaves the mark of the start popup alone and tells listeners.
    Data().SetOwnedBoxes({});
    Data().SetCurrentBoxIndex(-1);
    Data().SetCurrentBoxStartedAt(0);
    Data().SetCurrentBoxEndTracked(false);
    Save();
    TellUpdated();
}

// Goes round the level, the streak and the NewBoxesEnabled setting, but still respects the room in
// the inventory.
void FomoBoxService::DebugGenerateAndObtainNewBox() {
    if (!CanFitNewBoxInInventory() || Config().BoxPayoutTable.PayoutCount() == 0)
        return;
    std::optional<FomoBox> box = GenerateBox();
    if (!box)
        return;
    box->InstanceId = ToText(LifetimeOwnedBoxes());
    Data().SetLifetimeOwnedBoxes(LifetimeOwnedBoxes() + 1);
    AppendBox(*std::move(box));
    Save();
    TellUpdated();
}

// Gives one box for each different picture, until the inventory is full. Entries with pictures a,
// b, a give two boxes, and those without a picture are skipped.
void FomoBoxService::DebugGenerateAndObtainAllBoxAssets() {
    std::vector<std::string> taken;
    for (const FomoBox &entry : Config().BoxPayoutTable.Payouts()) {
        if (!CanFitNewBoxInInventory())
            break;
        const std::string picture = entry.AssetKey.value_or("");
        if (picture.empty() || std::ranges::count(taken, picture) > 0)
            continue;
        taken.push_back(picture);
        FomoBox box;
        box.FromObject(entry.ToObject());
        box.InstanceId = ToText(LifetimeOwnedBoxes());
        Data().SetLifetimeOwnedBoxes(LifetimeOwnedBoxes() + 1);
        AppendBox(std::move(box));
    }
    if (taken.empty())
        return;
    Save();
    TellUpdated();
}

void FomoBoxService::DebugRemoveOwnedBox(int32_t boxIndex) {
    RemoveOwnedBox(boxIndex);
    TellUpdated();
}

void FomoBoxService::DebugEndCurrentBoxTimer() {
    const FomoBox *box = CurrentBox();
    if (!box)
        return;
    // Moves the start back by the full duration, so that CurrentBoxTimeLeft comes out as 0 while
    // the box stays current.
    Data().SetCurrentBoxStartedAt(TimeFormat::NowCached() - box->DurationSeconds);
    Save();
    TellUpdated();
}

bool FomoBoxService::DebugStartPopupSeen() const { return Data().StartPopupSeen(); }

void FomoBoxService::SetDebugStartPopupSeen(bool seen) {
    Data().SetStartPopupSeen(seen);
    Save();
}

void FomoBoxService::SetDebugPopupFtueSeen(bool seen) {
    // CanShowPopupFTUE needs a guide box, so the first owned box takes that part when the guide is
    // to be shown again.
    if (!seen && FtueBoxIndex() < 0 && HasBoxes())
        Data().SetFtueBoxIndex(0);
    SetCompleted(POPUP_FTUE_NAME, seen);
}

// The index isn't checked against the list; a negative one means that there is no guide box.
void FomoBoxService::DebugSetFtueBoxIndex(int32_t boxIndex) {
    Data().SetFtueBoxIndex(boxIndex);
    Save();
}

void FomoBoxService::DebugResetChooseNotifCooldown() {
    Data().SetChooseNotificationLastShownTs(0);
    Save();
}

void FomoBoxService::DebugSetCurrentBoxStreak(int32_t streak) {
    Data().SetCurrentBoxStreak(streak);
    Save();
}

// --- Descriptions ---

void FomoBoxServiceInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<IFomoBoxService>(config.Get());
}

void FomoBoxServiceConfig::Describe(TypeDescription<FomoBoxServiceConfig> type) {
    using Self = FomoBoxServiceConfig;
    type.Base<DataAsset>().Fields<&Self::progressCoordinator, &Self::HudTrackerWeakRef, &Self::InLevelMeterWeakRef>();
}
// Names FomoBoxServiceConfig as the configuration that the constructor takes.
// FomoBoxServiceInstaller hands over the matching object in SetConfigurationObject.
void FomoBoxService::Describe(TypeDescription<FomoBoxService> type) {
    type.Interface<IFomoBoxService>().Constructor<const FomoBoxServiceConfig &>().Mark(
        ServiceConfigurationAttribute::Of<FomoBoxServiceConfig>());
}
void FomoBoxServiceInstaller::Describe(TypeDescription<FomoBoxServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IFomoBoxService, FomoBoxService>>().Fields<&FomoBoxServiceInstaller::config>();
}
DESCRIBED_TYPE(FomoBoxServiceConfig, "Tarrowby.FomoBoxServiceConfig")
DESCRIBED_TYPE(FomoBoxService, "Tarrowby.FomoBoxService")
DESCRIBED_TYPE(FomoBoxServiceInstaller, "Tarrowby.FomoBoxServiceInstaller")

}
