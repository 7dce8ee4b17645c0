#pragma once

#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerToken.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbSharedAssets.h"

#include "Hostside/Canvas/LayoutGroup.h"

#include <deque>

namespace Tarrowby {

// Shows tokens as they become ready, only a few in each frame, since dozens may be ready at once.
class BiscaneClimbPlayerTokensProcessor final : public Component {
public:
    // Queues the token, and calls back when it appears. While the queue is at work, new callbacks are ignored: the
    // first one is called for every token.
    void AddPlayerToken(BiscaneClimbPlayerToken &token, const Action &onTokenSetupComplete);
    void Cleanup();

    static void Describe(TypeDescription<BiscaneClimbPlayerTokensProcessor> type);

private:
    Routine ProcessBiscaneClimbPlayerTokens(Action onTokenSetupComplete);

    float durationPunch = 0.5f;
    int32_t vibratoPunch = 3;
    float elasticityPunch = 1;
    int32_t maxTokensPerFrame = 3;
    int32_t frameCountWait = 3;

    Routine processing;
    std::deque<Ref<BiscaneClimbPlayerToken>> waiting;
};

// Places the tokens of the player's rivals on a stone of the path, or on any other area.
class BiscaneClimbPlayerTokensBuilder final : public Component {
public:
    using Tokens = std::vector<Ref<BiscaneClimbPlayerToken>>;

    // Positions within an area, relative to its pivot. There must be at least as many as tokens.
    struct SpawnPoints {
        std::vector<Vector2> SpawnPointsData;
        static void Describe(TypeDescription<SpawnPoints> type);
    };

    // Shows the rivals with a streak of at least `streakCount`. The callback is called for each token when it appears.
    // If the area is null, the builder's own is used.
    void SpawnTokens(IBiscaneClimbSubQuestModel &tier, int32_t streakCount, Action onTokenSetupComplete = {},
                     RectTransform *overriddenSpawnArea = nullptr);
    // Shows the rivals who drop out after losingStreakCount wins, and those with at least winningStreakCount wins.
    void SpawnWinningAndLosingTokens(IBiscaneClimbSubQuestModel &tier, int32_t losingStreakCount,
                                     int32_t winningStreakCount, Action onTokenSetupComplete = {},
                                     RectTransform *overriddenSpawnArea = nullptr);
    const Tokens &LosingTokensList() const { return losingTokensList; }
    const Tokens &WinningTokensList() const { return winningTokensList; }
    void Cleanup();

    static void Describe(TypeDescription<BiscaneClimbPlayerTokensBuilder> type);

private:
    using CompetitorPtr = std::shared_ptr<WendalLevelStreakCompetitorBase>;

    void Spawn(const CompetitorPtr &competitor, const Vector2 &place, RectTransform &area, Tokens &tokens);
    void SpawnOnGrid(const LevelStreakCompetitors &competitors, RectTransform &area);
    const std::vector<Vector2> &DrawSpawnPoints() const;
    void OnTokenReady(BiscaneClimbPlayerToken &token);
    void TintSplashes(const IBiscaneClimbSubQuestModel &tier);
    void SetTokenVfxColor(const Color &color);

    Ref<BiscaneClimbPlayerToken> playerTokenTemplate;
    Ref<RectTransform> spawnArea;
    int32_t maxTokens = 0;
    Ref<BiscaneClimbPlayerTokensProcessor> biscaneClimbPlayerTokensProcessor;
    // Arranges groups of up to spawnCountLayoutThreshold rivals.
    Ref<LayoutGroup> spawnLayoutGroup;
    int32_t spawnCountLayoutThreshold = 0;
    Ref<BiscaneClimbSharedAssets> biscaneClimbSharedAssets;
    Ref<BiscaneClimbPlayerToken> mainPlayerToken;
    bool useSpawnPoints = false;
    std::vector<SpawnPoints> listSpawnPoints;

    Action onTokenSetupComplete;
    Tokens playingTokensList;
    Tokens losingTokensList;
    Tokens winningTokensList;
};

}
