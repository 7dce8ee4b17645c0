/*
 * Gathers the figures of a level attempt from game events and sends the follow-up events that its
 * end calls for. Loading a level resets the figures, records the starting state and only then
 * subscribes to the events of play; unloading ends coin tracking and unsubscribes. During play the
 * handlers update lastLevelData, boostersUsed, desperateBuyInfo and coinSpend. A win, loss or quit
 * then copies the time, the coins and the board's block counts into lastLevelData, where they stay
 * readable after the unload. The queries near the end look at the live board, the running totals
 * or the current competition instead.
 */
#include "Game/Analytics/Levels/LevelAnalyticsEventsHandler.h"

#include "Game/Analytics/AnalyticsUtil.h"
#include "Game/Analytics/Levels/LoadedLevel.h"
#include "Game/EventKit/Level/IBlockSpawningEvent.h"
#include "Game/EventKit/Pvp/BasePVPModel.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Map/Worlds/IWorld.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"
#include "Game/Powers/IPowerManagerService.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/IBoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Native/CrashReporter.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <set>

namespace Tarrowby {

using namespace MatchGame;
using Norvex::ServiceRef;

namespace {

// Null between levels.
const BlockGoalSet *GoalsOnBoard() {
    const Simulator *const simulator = LoadedLevel::Simulator();
    return simulator ? simulator->GetBlockGoalSet() : nullptr;
}
// Gives 0 without a board, so loops over the goals simply do nothing then.
size_t GoalCount() {
    const BlockGoalSet *const goals = GoalsOnBoard();
    return goals ? goals->Goals().size() : 0;
}

// Null if there is no user, no inventory, or no currency of type Coins under that name. Coin
// tracking is skipped in that case.
Coins *CoinsOfPlayer() {
    const ServiceRef<User> user;
    const Inventory *const inventory = user ? user->GetComponent<Inventory>() : nullptr;
    return inventory ? dynamic_cast<Coins *>(inventory->GetCurrency(Store::Currencies::COINS)) : nullptr;
}

// The three leaderboard queries share this choice, so they speak of the same competition. Null
// without an event manager or a matching event.
IBasicPVPModel *FirstCompetition() {
    const ServiceRef<Norvex::IEventModelManager> events;
    return events ? events->GetFirstEventByType<IBasicPVPModel>() : nullptr;
}

// Adds the number of blocks that were collected, unless it is 0.
void AddCollected(const Dictionary &collected, std::string_view name, std::string_view block,
                  std::string_view variant) {
    // Dictionary is a handle, so Set works through the const reference and the caller sees the new
    // entry.
    const int32_t count = ServiceRef<IBoardStatsCollector>()->GetBlocksCollectedByName(block, variant);
    if (count > 0)
        collected.Set(name, count);
}

}

// Only loading and unloading are listened to for good. The events of play are added and removed
// for each level by ListenToLevel.
void LevelAnalyticsEventsHandler::Initialize() {
    AbstractAnalyticsEventsHandler::Initialize();
    eventService->AddEventHandler<LevelLoadComplete>(this, &LevelAnalyticsEventsHandler::OnLevelLoadComplete);
    eventService->AddEventHandler<LevelUnloadComplete>(this, &LevelAnalyticsEventsHandler::OnLevelUnloadComplete);
}

// --- The start of a level ---

Dictionary LevelAnalyticsEventsHandler::NewLevelData() {
    // Also the initial value of lastLevelData, so its keys can be read before the first level. The
    // explicit int32_t matters, because OnLevelMove and the data providers read numbers back with
    // Get<int32_t>. "g_array" is null until CollectRoundStartData fills it.
    return {{"score", int32_t(0)},
            {"stars_won", int32_t(0)},
            {"tot_moves", int32_t(0)},
            {"init_moves", int32_t(0)},
            {"level_design_moves", int32_t(0)},
            {"g_array", Value()},
            {"round_tm", int32_t(0)},
            {"coin_spend", int32_t(0)},
            {"level_difficulty", int32_t(0)},
            {"blocks_collected", Dictionary()},
            {"objectives_collected", Dictionary()},
            {"breakers_used", Dictionary()}};
}

// All three keys must be here: the getters in the header, OnRewardReceived and OnItemBought use
// the result of find without comparing it with end.
LevelAnalyticsEventsHandler::BoosterCounts LevelAnalyticsEventsHandler::NewBoosterCounts() {
    return {{std::string(Boosters::PREGAME_BOOSTERS), 0},
            {std::string(Boosters::INGAME_BOOSTERS), 0},
            {std::string(Boosters::POSTGAME_BOOSTERS), 0}};
}

// The order matters. The figures are reset before the starting state is written into them, and the
// handlers come last, so that the first move already finds its lists in "g_array".
void LevelAnalyticsEventsHandler::OnLevelLoadComplete() {
    lastLevelData = NewLevelData();
    boostersUsed = NewBoosterCounts();
    // A new list instead of a cleared one, so that records already handed out through DbInfo are
    // not emptied.
    desperateBuyInfo = List();
    CollectRoundStartData();
    StartCoinSpendTracking();
    ListenToLevel(true);
}

// Clears the coin counter but not lastLevelData, which already holds the amount that
// CollectRoundEndData copied.
void LevelAnalyticsEventsHandler::OnLevelUnloadComplete() {
    DisableCoinSpendTracking();
    ListenToLevel(false);
}

// Because these handlers are registered only while a level is loaded, purchases, rewards and
// power-ups outside a level don't change its figures.
void LevelAnalyticsEventsHandler::ListenToLevel(bool listens) {
    using Self = LevelAnalyticsEventsHandler;
    // Takes off what the Add calls below have registered, so an event added there needs no removal
    // of its own.
    if (!listens)
        return handlers.Remove();
    handlers.Add<PowerUpEvent>(this, &Self::OnPowerUp);
    handlers.Add<TBRewardReceivedEvent>(this, &Self::OnRewardReceived);
    handlers.Add<TBGameItemBuyEvent>(this, &Self::OnItemBought);
    handlers.Add<LevelMoveConsume>(this, &Self::OnLevelMove);
    handlers.Add<LevelWinEvent>(this, &Self::OnLevelWin);
    handlers.Add<LevelLoseEvent>(this, &Self::OnLevelLose);
    handlers.Add<LevelQuitEvent>(this, &Self::OnLevelQuit);
    handlers.Add<LevelPreWinEvent>(this, &Self::OnLevelPreWinEvent);
    handlers.Add<RoundEndEvent>(this, &Self::OnRoundEnd);
    handlers.Add<DesperateBuyKeepPlaying>(this, &Self::DesperateBuyComplete);
}

// Needs the payload, the level manager and the player's SelectedBoosters to exist already. A
// missing definition or board is allowed and gives 0 moves.
void LevelAnalyticsEventsHandler::CollectRoundStartData() {
    const ServiceRef<ILevelDataPayload> payload;
    const LevelDefinition *const definition = payload->GetLevelDefinition();
    const IBoardController *const board = ServiceRef<ILevelManager>()->GetBoardController();
    roundStartTime = DateTime::UtcNow();
    lastLevelData.Set("level_difficulty", payload->DifficultyIndicator());
    lastLevelData.Set("level_design_moves", definition ? definition->modelPrototype.movesLeft : 0);
    lastLevelData.Set("init_moves", board ? board->GetCurrentMoveCount() : 0);
    const List percentages;
    // One empty list for each goal. CollectMoves adds one percentage to each list per move, so a
    // list shows how its goal advanced.
    for (size_t goal = 0; goal < GoalCount(); ++goal)
        percentages.Add(List());
    lastLevelData.Set("g_array", percentages);
    chosenBoosters.clear();
    const auto *const selected = ServiceRef<User>()->GetComponent<SelectedBoosters>();
    for (const std::string &name : Boosters::PreGameBoosters())
        chosenBoosters[name] = selected->GetCount(name);
}

// --- Moves ---

void LevelAnalyticsEventsHandler::OnLevelMove(LevelMoveConsume &) {
    // Counts the move first and then samples the goals, so the samples include what the board
    // reports at this event.
    lastLevelData.Set("tot_moves", lastLevelData["tot_moves"].Get<int32_t>() + 1);
    CollectMoves();
}

// Lists are handles too: adding to one here changes the list inside lastLevelData, and nothing has
// to be set back.
void LevelAnalyticsEventsHandler::CollectMoves() {
    const List percentages = lastLevelData["g_array"].AsList();
    // Goals that were added after the level's start have no list here.
    const size_t count = std::min(GoalCount(), percentages.Count());
    for (size_t goal = 0; goal < count; ++goal) {
        // A goal without a ratio gets no entry for this move, so its list can be shorter than the
        // others. Halves are rounded to the even number: 62.5 becomes 62 and 63.5 becomes 64.
        if (const std::optional<float> ratio = ServiceRef<ILevelManager>()->GoalRatio(int32_t(goal)))
            percentages[goal].AsList().Add(int32_t(RoundHalfEven(*ratio)));
    }
}

// --- Coins ---

void LevelAnalyticsEventsHandler::StartCoinSpendTracking() {
    Coins *const coins = CoinsOfPlayer();
    if (!coins)
        return;
    // Removed before it is added, so that a level load without an unload in between does not
    // register the listener twice.
    const Norvex::Observable::Listener listener(this, &LevelAnalyticsEventsHandler::OnCoinsBalanceChanged);
    coins->RemoveListener(listener);
    coins->AddListener(listener);
    coinSpend = 0;
    trackCoinSpend = true;
    // The starting balance is the base for the first change. Without it, that change would be
    // compared with the 0 left by DisableCoinSpendTracking.
    coinsBalance = coins->Quantity();
}

// Must come after the end of the round has been recorded, as it sets coinSpend back to 0. The flag
// is cleared even when the coins can't be found, so a listener that is still registered has no
// effect.
void LevelAnalyticsEventsHandler::DisableCoinSpendTracking() {
    coinsBalance = coinSpend = 0;
    trackCoinSpend = false;
    if (Coins *const coins = CoinsOfPlayer())
        coins->RemoveListener(Norvex::Observable::Listener(this, &LevelAnalyticsEventsHandler::OnCoinsBalanceChanged));
}

void LevelAnalyticsEventsHandler::OnCoinsBalanceChanged(Norvex::Observable &observable) {
    const auto *const coins = dynamic_cast<const Coins *>(&observable);
    if (!trackCoinSpend || !coins)
        return;
    // Adds only what was spent: coins that were won meanwhile are not taken off.
    coinSpend += std::max(0, coinsBalance - coins->Quantity());
    // The base moves with each change, up or down. If the balance goes from 100 to 70, then 90,
    // then 80, the amounts added are 30, 0 and 10, and coinSpend is 40.
    coinsBalance = coins->Quantity();
}

// --- Boosters ---

void LevelAnalyticsEventsHandler::OnPowerUp(PowerUpEvent &event) {
    // The event's TypeCD must be one of the three keys of boostersUsed. Other types are ignored
    // and don't add a key.
    if (const auto count = boostersUsed.find(event.TypeCD); count != boostersUsed.end())
        count->second += event.ItemQuantity;
}

// Gives 0 for a name that is not among the pre-game boosters, and before the first level. The
// map's std::less<> lets it search by string_view.
int32_t LevelAnalyticsEventsHandler::ChosenBoosters(std::string_view name) const {
    const auto found = chosenBoosters.find(name);
    return found == chosenBoosters.end() ? 0 : found->second;
}

// Turns the source of a reward into a key of boostersUsed. The listed sources count as post-game,
// the in-game source as in-game, and whatever else comes as pre-game. The result is one of the
// three keys, which OnRewardReceived relies on.
static std::string_view MomentOfUse(std::string_view source) {
    for (const std::string_view outOfMoves : {"Desperate Buys", "OOM", "OOM_fail", "DesperateBuy_FTUE"})
        if (source == outOfMoves)
            return Boosters::POSTGAME_BOOSTERS;
    return source == Boosters::INGAME_BOOSTERS ? Boosters::INGAME_BOOSTERS : Boosters::PREGAME_BOOSTERS;
}

// Counts each event as one booster, because for extra moves the quantity is the number of moves.
void LevelAnalyticsEventsHandler::OnRewardReceived(TBRewardReceivedEvent &event) {
    // Rewards that are not immediate are left out of the count.
    if (event.IsImmediate)
        ++boostersUsed.find(MomentOfUse(event.Source))->second;
}

void LevelAnalyticsEventsHandler::OnItemBought(TBGameItemBuyEvent &event) {
    // For extra moves the quantity is the number of moves, so buying 5 moves counts as one
    // booster, while 3 of another item count as 3.
    const bool isMoves = event.ItemID == WendalKeepPlayingBoosters::DB_PLUS_X_MOVES;
    if (event.IsKeepPlaying)
        boostersUsed.find(Boosters::POSTGAME_BOOSTERS)->second += isMoves ? 1 : event.ItemQuantity;
}

// Records the state of the board at the moment the offer is taken: the progress of the goals,
// whether a power is ready, and the breakers still lying there.
void LevelAnalyticsEventsHandler::DesperateBuyComplete(DesperateBuyKeepPlaying &event) {
    DesperateBuyInfo info{.tier = event.Tier, .isVideo = event.IsVideo};
    float sum = 0;
    int32_t measured = 0;
    for (size_t goal = 0; goal < GoalCount(); ++goal) {
        if (const std::optional<float> ratio = ServiceRef<ILevelManager>()->GoalRatio(int32_t(goal))) {
            sum += *ratio;
            ++measured;
        }
    }
    // Goals without a ratio are left out of both sum and divisor. Ratios of 80 and 40 beside a
    // goal without one give 60, reported as "60.00". With nothing measured the result is 0 and
    // there is no division by zero.
    info.ocr = measured > 0 ? sum / float(measured) : 0;
    const ServiceRef<IPowerManagerService> powers;
    const BoardPowers::IPowerManager *const manager = powers ? powers->Manager() : nullptr;
    // True as soon as at least one power is ready; false without a power manager.
    info.petPower = manager && manager->PowersReady() > 0;
    // CountBlocks is called on the concrete LevelManager. The cast is to a reference, so a manager
    // of another class would throw std::bad_cast instead of giving null.
    const auto &levels = dynamic_cast<const LevelManager &>(*ServiceRef<ILevelManager>());
    // The names and the specials are added into one number, matching the two sources that
    // "breakers_used" is built from.
    for (const std::string &name : trackedBreakerNames)
        info.numBreakersOnBoard += levels.CountBlocks(name);
    for (const Ref<MatchGame::NamedAsset> &kind : specials)
        info.numBreakersOnBoard += levels.CountBlocks(kind->Name());
    desperateBuyInfo.Add(Dictionary{{"ocr", ToText(info.ocr, "0.00")},
                                    {"pet_ready", info.petPower},
                                    {"num_breakers_on_board", info.numBreakersOnBoard},
                                    {"is_video", info.isVideo},
                                    {"tier", info.tier}});
}

// --- The end of a level ---

void LevelAnalyticsEventsHandler::OnLevelPreWinEvent(LevelPreWinEvent &event) {
    // Without a current island nothing is sent. This is stricter than the check in OnLevelWin,
    // where a missing island is treated like the default world.
    const ServiceRef<IIslandManager> islands;
    const AbstractWorld *const island = islands ? islands->CurrentIsland() : nullptr;
    if (island && island->Type() == WorldType::DEFAULT && event.isUnlockingIsland)
        eventService->Dispatch<UnlockEvent>();
}

// Unlike a loss or a quit, a win also writes the score and the stars.
void LevelAnalyticsEventsHandler::OnLevelWin(LevelWinEvent &event) {
    CollectRoundEndData();
    if (event.isLevelingUp) {
        LevelUpEvent levelUp;
        // Names the level that is reached, not the one that was won: winning level 41 sends "42".
        levelUp.ItemID = ToText(event.levelNumber + 1);
        eventService->Dispatch(levelUp);
        const ServiceRef<IIslandManager> islands;
        const AbstractWorld *const island = islands ? islands->CurrentIsland() : nullptr;
        if (event.levelNumber == 101 && (!island || island->Type() == WorldType::DEFAULT))
            Norvex::FirebaseCrashlytics::LogEvent("level_101_completed", Dictionary());
    }
    lastLevelData.Set("score", event.score);
    lastLevelData.Set("stars_won", event.stars);
    GatherQuestSpawnTracking();
}

void LevelAnalyticsEventsHandler::OnLevelLose(LevelLoseEvent &) {
    CollectRoundEndData();
    // Reports the lost life as a power-up event with a quantity of 1. This handler listens to that
    // event as well, and OnPowerUp counts it only if its TypeCD is a key of boostersUsed.
    PowerUpEvent life;
    life.ItemID = Store::Currencies::HEARTS;
    life.LegacyItemID = AnalyticsUtil::GetMapping(AnalyticsMapping::Items, life.ItemID);
    life.TypeCD = life.LegacyItemID.value_or("");
    life.ItemQuantity = 1;
    eventService->Dispatch(life);
    GatherQuestSpawnTracking();
}

// As after a loss, "score" and "stars_won" keep the 0 they were given when the level was loaded.
void LevelAnalyticsEventsHandler::OnLevelQuit(LevelQuitEvent &) {
    CollectRoundEndData();
    GatherQuestSpawnTracking();
}

// Reports the first end of a level, and then no longer listens, as further ones don't count.
void LevelAnalyticsEventsHandler::OnRoundEnd(RoundEndEvent &event) {
    RoundMovesEvent moves;
    moves.ResultType = event.ResultType;
    eventService->Dispatch(moves);
    GameStatsEvent stats;
    stats.Position = "level";
    eventService->Dispatch(stats);
    // Only this one handler is taken off; the others stay until the unload. The next level load
    // registers it again through ListenToLevel.
    eventService->RemoveEventHandler<RoundEndEvent>(this, &LevelAnalyticsEventsHandler::OnRoundEnd);
}

// Builds new dictionaries and replaces the old entries, so running it twice in a level would not
// double the counts.
void LevelAnalyticsEventsHandler::CollectRoundEndData() {
    // The cast drops fractions of a second: 95.7 seconds are stored as 95.
    lastLevelData.Set("round_tm", int32_t((DateTime::UtcNow() - roundStartTime).TotalSeconds()));
    lastLevelData.Set("coin_spend", coinSpend);
    const Dictionary pieces;
    // Here the variant serves as the key, because the block's name is the same for all of these
    // pieces. Breakers are keyed by name, with their variants added up.
    for (const std::string &variant : trackedBlockVariants)
        AddCollected(pieces, variant, blockName, variant);
    lastLevelData.Set("blocks_collected", pieces);
    const Dictionary breakers;
    for (const std::string &name : trackedBreakerNames)
        AddCollected(breakers, name, name, IBoardStatsCollector::AnyVariant);
    for (const Ref<MatchGame::NamedAsset> &kind : specials)
        AddCollected(breakers, kind->Name(), kind->Name(), IBoardStatsCollector::AnyVariant);
    lastLevelData.Set("breakers_used", breakers);
    lastLevelData.Set("objectives_collected", CollectObjectives());
}

// Blockers that were not collected are missing from the result, except the spreading blocker,
// which is set even at 0.
Dictionary LevelAnalyticsEventsHandler::CollectObjectives() const {
    const Dictionary objectives;
    for (const Block &blocker : trackedBlockers)
        AddCollected(objectives, blocker.name, blocker.name, blocker.variant);
    for (const Ref<MatchGame::NamedAsset> &kind : blockers)
        AddCollected(objectives, kind->Name(), kind->Name(), IBoardStatsCollector::AnyVariant);
    if (spreadingBlocker.empty())
        return objectives;
    // Runs after both loops, since they may already have entered the spreading blocker's own
    // count. With 3 of its own and 2 and 4 from its sources, the entry becomes 9.
    const Value *const own = objectives.Find(spreadingBlocker);
    int32_t count = own ? own->Get<int32_t>() : 0;
    for (const Block &source : spreadingBlockerSources)
        count += ServiceRef<IBoardStatsCollector>()->GetBlocksCollectedByName(source.name, source.variant);
    objectives.Set(spreadingBlocker, count);
    return objectives;
}

// Called once the round's figures are collected, at a win, a loss or a quit. The collector's
// counts are added to the bow totals, so a second call in the same level would add them again.
void LevelAnalyticsEventsHandler::GatherQuestSpawnTracking() {
    const ServiceRef<Norvex::IEventModelManager> events;
    if (!events)
        return;
    const IBoardStatsCollector &counts = *ServiceRef<IBoardStatsCollector>();
    std::set<std::string> seen;
    for (const IBlockSpawningEvent *const event : events->GetEventsByType<IBlockSpawningEvent>()) {
        const bool bringsBows = Type::OfObject(*event).Name() == "RadovevIrevQuestModel";
        for (const SpawnData &block : event->SpawnBlocks()) {
            // Several events may bring the same block and variant. The collector counts by kind
            // and not by event, so each kind is taken only once.
            if (!seen.insert(block.blockType + block.variantType).second)
                continue;
            QuestSpawnedPieces = counts.GetBlocksSpawnedByName(block.blockType, block.variantType);
            QuestSpawnedPiecesCollected = counts.GetBlocksCollectedByName(block.blockType, block.variantType);
            // The bow totals grow from level to level and only through this type of event; the two
            // figures above are overwritten instead.
            if (bringsBows) {
                BowsSpawned += QuestSpawnedPieces;
                BowsCollected += QuestSpawnedPiecesCollected;
            }
        }
    }
}

// --- Queries ---

List LevelAnalyticsEventsHandler::BuildRemainingItemData() const {
    const BlockGoalSet *const goals = GoalsOnBoard();
    if (!goals)
        return nullptr;
    const List codes;
    // The simulator can't be null here, because the goals were obtained from it.
    const BoardModel &board = LoadedLevel::Simulator()->Board();
    for (int32_t depth = board.Size().z - 1; depth >= 0; --depth) {
        for (const Vector2Int &cell : GridCells(board.GridSize())) {
            const BlockModel *const block = board.GetBlockModel(cell, depth);
            if (!block)
                continue;
            // A block that counts for several goals gives one code for each of them.
            for (size_t goal = 0; goal < goals->Goals().size(); ++goal) {
                const Ref<BlockDetector> &detector = goals->Goals()[goal].blockDetector;
                NameId modifier;
                // Detect needs somewhere to write the modifier, but only its answer is used. For
                // goal 0, column 3, row 5 and 2 hit points the code is "03502".
                if (detector && detector->Detect(*block, modifier))
                    codes.Add(Format("{0}{1}{2}{3:00}", goal, cell.x, cell.y, block->GetHp(true)));
            }
        }
    }
    return codes;
}

// With 12 bows spawned and 9 collected, "leftOnBoard" is 3 and "createdTotal" is 12.
Dictionary LevelAnalyticsEventsHandler::GPT() const {
    const Dictionary bows{{"createdWithTheme", BowsSpawned}, {"leftOnBoard", BowsSpawned - BowsCollected}};
    return {{"themes", Dictionary{{"BOW", bows}}}, {"createdTotal", BowsSpawned}};
}

Dictionary LevelAnalyticsEventsHandler::LeaderSnapshot() const {
    IBasicPVPModel *const competition = FirstCompetition();
    if (!competition)
        return nullptr;
    const Dictionary leaders;
    for (const IBasicPVPModel::ItemData &row : competition->GetLeaderboardList()) {
        // A row named "x" gives the two keys "x_rank" and "x_score", side by side in one flat
        // dictionary.
        leaders.Set(row.curData.Name() + "_rank", row.curData.rank);
        leaders.Set(row.curData.Name() + "_score", row.curData.progress);
    }
    return leaders;
}

// Gives 0 when there is no competition or the player has no row in it.
int32_t LevelAnalyticsEventsHandler::LeaderboardRank() const {
    IBasicPVPModel *const competition = FirstCompetition();
    const IBasicPVPModel::ItemData *const own = competition ? competition->LocalItem() : nullptr;
    return own ? own->curData.rank : 0;
}

// The progress comes from BasePVPModel and not from the interface, so a competition of another
// class gives 0, just like having none.
int32_t LevelAnalyticsEventsHandler::LeaderboardScore() const {
    const auto *const competition = dynamic_cast<const BasePVPModel *>(FirstCompetition());
    return competition ? competition->LocalPlayerProgress() : 0;
}

void LevelAnalyticsEventsHandler::Block::Describe(TypeDescription<Block> type) {
    type.Fields<&Block::name, &Block::variant>();
}
// Lists the fields that decide which blocks are counted. The figures of the running level are left
// out.
void LevelAnalyticsEventsHandler::Describe(TypeDescription<LevelAnalyticsEventsHandler> type) {
    using Handler = LevelAnalyticsEventsHandler;
    type.Base<AbstractAnalyticsEventsHandler>()
        .Fields<&Handler::blockName, &Handler::trackedBlockVariants, &Handler::trackedBreakerNames,
                &Handler::trackedBlockers, &Handler::specials, &Handler::blockers, &Handler::spreadingBlocker,
                &Handler::spreadingBlockerSources>();
}
DESCRIBED_TYPE(LevelAnalyticsEventsHandler, "Tarrowby.LevelAnalyticsEventsHandler")

}
