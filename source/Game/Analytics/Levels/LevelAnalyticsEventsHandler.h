#pragma once

#include "Game/Analytics/AnalyticsEventsHandler.h"
#include "Game/Player/Boosters.h"
#include "MatchGame/Board/NameId.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Time.h"

namespace MatchGame {
struct LevelLoseEvent;
struct LevelMoveConsume;
struct LevelPreWinEvent;
struct LevelQuitEvent;
struct LevelWinEvent;
}

namespace Tarrowby {

struct DesperateBuyKeepPlaying;
struct PowerUpEvent;
struct RoundEndEvent;
struct TBGameItemBuyEvent;
struct TBRewardReceivedEvent;

// Keeps the figures of one attempt at a level, and tells analytics what its end has brought. The figures stay until the
// next level is loaded.
class LevelAnalyticsEventsHandler final : public AbstractAnalyticsEventsHandler {
public:
    // A kind of block, by the name and variant under which the board counts it.
    struct Block {
        std::string name;
        std::string variant{MatchGame::IBoardStatsCollector::AnyVariant};
        static void Describe(TypeDescription<Block> type);
    };
    // One offer of more moves that was taken.
    struct DesperateBuyInfo {
        // The average progress of the goals, in percent.
        float ocr = 0;
        bool petPower = false;
        int32_t numBreakersOnBoard = 0;
        int32_t tier = 0;
        bool isVideo = false;
    };

    void Initialize() override;

    // Always has all of these keys: "score", "stars_won", "tot_moves", "init_moves", "level_design_moves", "g_array",
    // "round_tm", "coin_spend", "level_difficulty", "blocks_collected", "objectives_collected" and "breakers_used".
    const Dictionary &LastLevelData() const { return lastLevelData; }
    // How many of this booster the player had chosen to begin the level with. By its end he may own fewer.
    int32_t ChosenBoosters(std::string_view name) const;
    int32_t PreGameBoostersUsed() const { return boostersUsed.find(Boosters::PREGAME_BOOSTERS)->second; }
    int32_t InGameBoostersUsed() const { return boostersUsed.find(Boosters::INGAME_BOOSTERS)->second; }
    int32_t PostGameBoostersUsed() const { return boostersUsed.find(Boosters::POSTGAME_BOOSTERS)->second; }
    // A record for each offer of more moves that was taken.
    const List &DbInfo() const { return desperateBuyInfo; }

    // How many pieces live events brought into a level, and how many of those were collected. If there are several
    // kinds, only the last kind in the list of events is counted.
    int32_t QuestSpawnedPieces = 0;
    int32_t QuestSpawnedPiecesCollected = 0;
    // Counted since the app was started.
    int32_t BowsSpawned = 0;
    int32_t BowsCollected = 0;

    // For each block that counts for a goal: the goal, column, row and hit points, one after the other. Null without a
    // board.
    List BuildRemainingItemData() const;
    // The bows that a live event has brought onto boards: how many were created, and how many of them were left there.
    Dictionary GPT() const;

    // The names, ranks and scores in the first competition in the list of events; null if there is none.
    // LeaderboardRank is the player's own rank.
    Dictionary LeaderSnapshot() const;
    int32_t LeaderboardRank() const;
    int32_t LeaderboardScore() const;

    static void Describe(TypeDescription<LevelAnalyticsEventsHandler> type);

private:
    using BoosterCounts = std::map<std::string, int32_t, std::less<>>;

    static Dictionary NewLevelData();
    static BoosterCounts NewBoosterCounts();

    void OnLevelLoadComplete();
    void OnLevelUnloadComplete();
    void ListenToLevel(bool listens);

    void CollectRoundStartData();
    void OnLevelMove(MatchGame::LevelMoveConsume &event);
    void CollectMoves();

    void StartCoinSpendTracking();
    void DisableCoinSpendTracking();
    void OnCoinsBalanceChanged(Norvex::Observable &observable);

    void OnPowerUp(PowerUpEvent &event);
    void OnRewardReceived(TBRewardReceivedEvent &event);
    void OnItemBought(TBGameItemBuyEvent &event);
    void DesperateBuyComplete(DesperateBuyKeepPlaying &event);

    void OnLevelPreWinEvent(MatchGame::LevelPreWinEvent &event);
    void OnLevelWin(MatchGame::LevelWinEvent &event);
    void OnLevelLose(MatchGame::LevelLoseEvent &event);
    void OnLevelQuit(MatchGame::LevelQuitEvent &event);
    void OnRoundEnd(RoundEndEvent &event);
    void CollectRoundEndData();
    Dictionary CollectObjectives() const;
    void GatherQuestSpawnTracking();

    // The plain pieces that are reported: the name of their block, and their colours.
    std::string blockName;
    std::vector<std::string> trackedBlockVariants;
    std::vector<std::string> trackedBreakerNames;
    std::vector<Block> trackedBlockers;
    // Blocks that are reported by their name alone, with all variants counted together.
    std::vector<Ref<MatchGame::NamedAsset>> specials;
    std::vector<Ref<MatchGame::NamedAsset>> blockers;
    // The name of a block whose count is always reported, even if it is 0. The count includes the blocks in
    // spreadingBlockerSources.
    std::string spreadingBlocker;
    std::vector<Block> spreadingBlockerSources;

    Dictionary lastLevelData = NewLevelData();
    BoosterCounts boostersUsed = NewBoosterCounts();
    BoosterCounts chosenBoosters;
    List desperateBuyInfo;
    DateTime roundStartTime;
    bool trackCoinSpend = false;
    int32_t coinsBalance = 0;
    int32_t coinSpend = 0;
    Norvex::BusHandlers handlers;
};

}
