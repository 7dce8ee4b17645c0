/*
 * Runs the bingo challenge from a fresh card to the last ball. Activate clears the saved counts
 * and prints the card, then StartBingo fixes the end time and fills the stock. Won levels pay more
 * balls, which AddBallToPending and PutBallOnBoard carry onward. Each step onto the board has the
 * quest states checked, and a completed bingo sends an event of its own.
 */
#include "Game/LiveEvents/Bingo/BingoChallengeQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/quest/QuestManager.h"

#include <numeric>

namespace Tarrowby {

using namespace Norvex;

// A null list gives an empty vector. An entry that can't be converted becomes 0 instead of being
// dropped, so later entries keep their index.
static std::vector<int32_t> NumbersIn(const List &list) {
    std::vector<int32_t> numbers;
    if (list)
        for (const Value &number : list)
            numbers.push_back(TryConvert<int32_t>(number).value_or(0));
    return numbers;
}

// --- A new card ---

void BingoChallengeQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    for (const std::string_view balls :
         {BingoBallType::BALLS_EARNED, BingoBallType::BALLS_PENDING, BingoBallType::BALLS_ON_BOARD})
        SetBallsByType(balls, 0);
    SetOptedIn(false);
    SetPopupCountAfterSwitch(0);

    // Shuffling 1 to 99 and taking the first 25 gives a card without repeated numbers, which
    // separate random draws wouldn't ensure.
    constexpr int32_t highest = 99, cells = 25;
    std::vector<int32_t> numbers(highest);
    std::iota(numbers.begin(), numbers.end(), 1);
    Randomizer(Randomizer::RandomSeed()).ShuffleList(numbers);
    const List board;
    for (int32_t cell = 0; cell < cells; ++cell)
        board.Add(numbers[size_t(cell)]);
    SetStateData("board", board);
    user->ApplyChanges();
}

std::vector<int32_t> BingoChallengeQuestModel::Board() const {
    return NumbersIn(GetStateData<List>("board", List(nullptr)));
}
std::vector<int32_t> BingoChallengeQuestModel::Order() const {
    return NumbersIn(ConfigData<List>("order", List(nullptr)));
}

void BingoChallengeQuestModel::StartBingo() {
    // Joining again must not restart the time or overwrite the stock with the starting balls.
    if (OptedIn())
        return;
    SetOptedIn(true);
    // Takes the later time: LastHeardTime decides when the quest ends, and a device clock that is behind it would cut
    // the quest short.
    SetJoinedAt(std::max(DateTimeUtil::GetUnixTime(), LastHeardTime::Now() / 1000));
    isStartEarly = !ServersTime::IsKnown();
    SetBallsEarned(BallsEarnedOnStart());
}

// Only the end is saved, in milliseconds, and the start is derived from it. Joining at second 1000
// with a duration of 600 saves 1600000, which reads back as 1000.
int64_t BingoChallengeQuestModel::JoinedAt() const {
    return GetVarsData<int64_t>("expiresAt", 0) / 1000 - ActiveDuration();
}
void BingoChallengeQuestModel::SetJoinedAt(int64_t seconds) {
    SetVarsData("expiresAt", (seconds + ActiveDuration()) * 1000);
}

void BingoChallengeQuestModel::SettleStart(TimeSpan ahead) {
    if (!OptedIn())
        return;
    // The flag is cleared as it is read, so the correction is applied once to an early start. Any
    // other start is settled with a zero span.
    const int64_t settled = SettledStart(JoinedAt(), std::exchange(isStartEarly, false) ? ahead : TimeSpan());
    if (settled != JoinedAt())
        SetJoinedAt(settled);
}

bool BingoChallengeQuestModel::IsEventOver() const {
    return State() == QuestModelState::RewardsGranted || State() == QuestModelState::Completed;
}
void BingoChallengeQuestModel::Complete() { questManager().ForceComplete(Id()); }

// --- Balls ---

void BingoChallengeQuestModel::AddEventListeners() {
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &BingoChallengeQuestModel::OnLevelPreWin);
    WhenTimeIsKnown(Delegate(this, &BingoChallengeQuestModel::SettleStart));
}

bool BingoChallengeQuestModel::CanMakeProgressOnLevelWin() const {
    return BaseTBQuestModel::CanMakeProgressOnLevelWin() && OptedIn() && !HasMaxedBalls();
}
void BingoChallengeQuestModel::RefreshLastProgress() {
    BaseTBQuestModel::RefreshLastProgress();
    // HasProgressed compares with this count: stored at 3, it reports progress from 4 on. Balls
    // put on the board leave the inventory.
    preLevelBallCount = BallsInventory();
}

void BingoChallengeQuestModel::OnLevelPreWin() {
    // The key holds the total in stock, tray and board, which moving balls doesn't change. With 7
    // balls it is ball-7, and after a win that pays 2, the next is ball-9.
    if (CanMakeProgressOnLevelWin())
        Pay(Format("ball-{0}", BallsInventory() + BallsOnBoard()), {{"BingoMarker", BallsEarnedOnWin()}});
}

int32_t BingoChallengeQuestModel::AddBallToPending(int32_t amount) {
    // Asking for 5 with 3 earned moves 3. With nothing to move, the counts stay as they are.
    const int32_t moved = std::min(amount, BallsEarned());
    if (moved <= 0)
        return moved;
    SetBallsPending(BallsPending() + moved);
    SetBallsEarned(BallsEarned() - moved);
    return moved;
}

int32_t BingoChallengeQuestModel::PutBallOnBoard(int32_t amount) {
    const int32_t moved = std::min(amount, BallsPending());
    if (moved <= 0)
        return moved;
    SetBallsOnBoard(BallsOnBoard() + moved);
    SetBallsPending(BallsPending() - moved);
    BingoDaubEvent marked;
    marked.Amount = amount;
    Services::Event()->Dispatch(marked);
    if (const ServiceRef<IEventTrackingController> tracking; tracking)
        tracking->TrackProgress();
    // Comes after the new count is saved, since that count may now be enough to complete a bingo.
    ServiceRef<QuestStateController>()->Check();
    return moved;
}

// --- The popup ---

bool BingoChallengeQuestModel::CanShowProgress() {
    if (!IsActive())
        return false;
    // Full balls or an ended time open the popup whatever the cooldown. Neither records a showing,
    // so repeated calls keep returning true.
    if (HasMaxedBalls())
        return true;
    const int64_t secondsLeft = TimeLeft() / 1000;
    if (OptedIn() && secondsLeft < 1)
        return true;
    // Near the end, showings are counted and the cooldown is ignored. With a cap of 1, the first
    // call raises the count from 0 to 1 and returns true, and the next returns false.
    if (OptedIn() && secondsLeft <= OptInTimeLeftLogicSwitch()) {
        const int32_t count = PopupCountAfterSwitch();
        if (count >= PopupCountAfterSwitchCap())
            return false;
        SetPopupCountAfterSwitch(count + 1);
        return true;
    }
    const int64_t now = DateTimeUtil::GetUnixTime();
    // A cooldown of 180 seconds still blocks at exactly 180. The number of balls matters only once
    // the player has joined; before that, the cooldown alone decides.
    if (TimeSince(PopupCooldownStartTimestamp(), now) <= PopupCooldownTimeSeconds() ||
        (OptedIn() && BallsInventory() < InventoryCapBeforeSwitch()))
        return false;
    SetPopupCooldownStartTimestamp(now);
    return true;
}

void BingoChallengeQuestModel::Buy(const std::string &productId) {
    // The member keeps the context alive after this call returns, until the next purchase replaces
    // it.
    purchase = std::make_shared<BingoChallengePurchaseContext>();
    purchase->bingo = this;
    purchase->productId = productId;
    purchase->id = Id();
    purchase->displayName = DisplayName();
    purchase->placementID = "bingo_challenge";
    purchase->HideRewardFlow = true;
    ServiceRef<Tarrowby::IPurchaseService>()->Purchase(*purchase);
}

// --- A bingo ---

std::vector<int32_t> BingoChallengeSubQuestModel::WinPositions() const {
    return NumbersIn(ConfigData<List>("winPositions", List(nullptr)));
}

void BingoChallengeSubQuestModel::OnQuestModelComplete(QuestModelCompleted &event) {
    BaseTBQuestModel::OnQuestModelComplete(event);
    // Completions of other quests can arrive here too, and they must not be announced as this
    // bingo.
    if (event.QuestModel != this)
        return;
    BingoSubQuestCompleteEvent bingo;
    bingo.SubQuestModel = this;
    Services::Event()->Dispatch(bingo);
}

void BingoChallengeQuestModel::Describe(TypeDescription<BingoChallengeQuestModel> type) {
    // Names and types here match what the getters in the header read through ConfigData, so change
    // both together.
    type.Base<BaseTBQuestModel>().Mark(EventSettings()
                                           .Has<List>("order")
                                           .Has<int32_t>("ballsCap", "ballsEarnedOnStart", "ballsEarnedOnWin", "optIn",
                                                         "rotation", "ftueAutoClose", "popupCooldownTimeSeconds",
                                                         "optInTimeLeftLogicSwitch", "inventoryCapBeforeSwitch",
                                                         "popupCountAfterSwitchCap")
                                           .Has<int64_t>("activeDuration"));
}
void BingoChallengeSubQuestModel::Describe(TypeDescription<BingoChallengeSubQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings()
                                           .Has<List>("winPositions")
                                           .Has<int32_t>("bingoIndex", "patternIndex", "amount")
                                           .Has<std::string>("giftImageOverride"));
}
DESCRIBED_TYPE(BingoChallengeQuestModel, "Tarrowby.BingoChallengeQuestModel")
DESCRIBED_TYPE(BingoChallengeSubQuestModel, "Tarrowby.BingoChallengeSubQuestModel")

// --- Analytics ---

class BingoChallengeSubQuestTracking final : public BaseQuestTracking {
public:
    static constexpr std::string_view EVENT_ID = "BingoChallenge";

    std::string GetEventId(IEventModel &) const override { return std::string(EVENT_ID); }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *bingo = dynamic_cast<const BingoChallengeSubQuestModel *>(&model);
        return bingo ? bingo->Amount() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        // The balls are counted on the main quest, so its bingos all report the same number. If
        // that quest can't be found, the result is no value instead of a misleading 0.
        const auto *bingo = dynamic_cast<const BingoChallengeSubQuestModel *>(&model);
        const ServiceRef<IQuestModelManager> quests;
        const auto *challenge =
            bingo && quests ? dynamic_cast<const BingoChallengeQuestModel *>(quests->GetById(bingo->MainQuestId()))
                            : nullptr;
        return challenge ? std::optional(challenge->BallsOnBoard()) : std::nullopt;
    }
    static void Describe(TypeDescription<BingoChallengeSubQuestTracking> type) { type.Base<BaseQuestTracking>(); }
};
DESCRIBED_TYPE(BingoChallengeSubQuestTracking, "Tarrowby.BingoChallengeSubQuestTracking")

}
