/*
 * Places the tokens of rivals, and reveals them a few at a time once their pictures have loaded.
 * The builder picks the competitors and their places and creates the tokens; a bot's token reports
 * back through OnTokenReady, which hands it to the processor's queue. The callback given to the
 * spawn method travels along and runs once for each token shown. Spawning only adds to the token
 * lists, so Cleanup must come between two rounds if the old tokens are to go.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensBuilder.h"

#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"
#include "Game/Themes/EventThemeData.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/Instantiate.h"

#include <set>

namespace Tarrowby {

// --- Showing tokens ---

void BiscaneClimbPlayerTokensProcessor::AddPlayerToken(BiscaneClimbPlayerToken &token,
                                                       const Action &onTokenSetupComplete) {
    waiting.emplace_back(&token);
    // Only one routine works at a time. Tokens that arrive while it runs join its queue, and are
    // reported to the callback it was started with.
    if (processing.IsOver())
        processing = StartRoutine(ProcessBiscaneClimbPlayerTokens(onTokenSetupComplete));
}

Routine BiscaneClimbPlayerTokensProcessor::ProcessBiscaneClimbPlayerTokens(Action onTokenSetupComplete) {
    // With 3 tokens per frame and a wait of 2 frames, 7 waiting tokens appear as 3, 3 and 1, two
    // frames apart.
    while (!waiting.empty()) {
        for (int32_t i = 0; i < maxTokensPerFrame && !waiting.empty(); ++i) {
            const Ref<BiscaneClimbPlayerToken> token = waiting.front();
            waiting.pop_front();
            // The token may have been destroyed while it waited.
            if (!token)
                continue;
            token->ShowCanvas();
            TweenSequence()
                .Append(TweenStep::Punch(token->GetTransform(), "scale", Vector3::One, durationPunch, vibratoPunch,
                                         elasticityPunch))
                .LinkTo(token->Host());
            onTokenSetupComplete();
        }
        // At least one frame passes even if frameCountWait is 0, or all batches would appear in
        // the same frame.
        for (int32_t frame = 0; frame < std::max(frameCountWait, 1); ++frame)
            co_await NextFrame();
    }
}

void BiscaneClimbPlayerTokensProcessor::Cleanup() {
    processing.Stop();
    waiting.clear();
}

void BiscaneClimbPlayerTokensProcessor::Describe(TypeDescription<BiscaneClimbPlayerTokensProcessor> type) {
    using Self = BiscaneClimbPlayerTokensProcessor;
    type.Base<Component>()
        .Fields<&Self::durationPunch, &Self::vibratoPunch, &Self::elasticityPunch, &Self::maxTokensPerFrame,
                &Self::frameCountWait>();
}
DESCRIBED_TYPE(BiscaneClimbPlayerTokensProcessor, "Tarrowby.BiscaneClimbPlayerTokensProcessor")

// --- Placing tokens ---

void BiscaneClimbPlayerTokensBuilder::SpawnTokens(IBiscaneClimbSubQuestModel &tier, int32_t streakCount,
                                                  Action whenTokenIsShown, RectTransform *overriddenSpawnArea) {
    onTokenSetupComplete = std::move(whenTokenIsShown);
    RectTransform &area = overriddenSpawnArea ? *overriddenSpawnArea : *spawnArea;
    // The layout group would arrange the tokens itself, so it stays off unless there are few
    // enough of them, as decided at the end.
    if (spawnLayoutGroup)
        spawnLayoutGroup->SetEnabled(false);
    LevelStreakCompetitors competing = tier.GetCompetitorsCompeting(streakCount);
    const auto count = int32_t(competing.size());
    // Cuts the list to maxTokens, but count keeps the full number for the threshold below. A
    // negative maxTokens counts as 0.
    competing.resize(size_t(std::clamp(count, 0, std::max(maxTokens, 0))));
    if (useSpawnPoints) {
        const std::vector<Vector2> &points = DrawSpawnPoints();
        // Competitors beyond the number of points get no token.
        for (size_t i = 0; i < std::min(competing.size(), points.size()); ++i)
            Spawn(competing[i], points[i], area, playingTokensList);
    } else {
        SpawnOnGrid(competing, area);
    }
    if (spawnLayoutGroup && spawnCountLayoutThreshold >= count)
        spawnLayoutGroup->SetEnabled(true);
}

// Gives each token a cell of its own in the grid, and shifts it by up to half a cell at random.
void BiscaneClimbPlayerTokensBuilder::SpawnOnGrid(const LevelStreakCompetitors &competitors, RectTransform &area) {
    // For 10 tokens the root is about 3.16, so there are 4 cells a side, 16 in all. As the list is
    // no longer than maxTokens, the search below has a free cell left for each token.
    const auto cells = int32_t(std::ceil(std::sqrt(float(maxTokens))));
    const Vector2 cell = area.Size() / float(std::max(cells, 1));
    std::set<std::pair<int32_t, int32_t>> taken;
    RandomGenerator &random = SharedRandom();
    for (const CompetitorPtr &competitor : competitors) {
        int32_t column, row;
        Vector2 jitter;
        // A cell that is already taken is drawn again, along with a new shift.
        do {
            column = random.NextInt(0, cells);
            row = random.NextInt(0, cells);
            jitter = {random.NextFloat(-cell.x, cell.x) / 2, random.NextFloat(-cell.y, cell.y) / 2};
        } while (!taken.emplace(column, row).second);
        Spawn(
            competitor,
            {float(column) * cell.x + jitter.x - area.Width() / 2, float(row) * cell.y + jitter.y - area.Height() / 2},
            area, playingTokensList);
    }
}

void BiscaneClimbPlayerTokensBuilder::SpawnWinningAndLosingTokens(IBiscaneClimbSubQuestModel &tier,
                                                                  int32_t losingStreakCount, int32_t winningStreakCount,
                                                                  Action whenTokenIsShown,
                                                                  RectTransform *overriddenSpawnArea) {
    onTokenSetupComplete = std::move(whenTokenIsShown);
    RectTransform &area = overriddenSpawnArea ? *overriddenSpawnArea : *spawnArea;
    const LevelStreakCompetitors losers = tier.GetCompetitorsWithStreakCount(losingStreakCount);
    const LevelStreakCompetitors winners = tier.GetCompetitorsCompeting(winningStreakCount);
    auto losing = int32_t(losers.size()), winning = int32_t(winners.size());
    // If there are too many tokens, both groups shrink by the same factor.
    if (losing + winning > maxTokens) {
        // With 12 losers, 36 winners and room for 24, this gives 12 / 48 * 24 = 6 losers, which
        // leaves 18 winners.
        losing = Math::RoundToInt(float(losing) / float(losing + winning) * float(maxTokens));
        winning = maxTokens - losing;
    }
    // One draw serves both groups: losers take the first points and winners those after them, so
    // that no two tokens are given the same entry.
    const std::vector<Vector2> &points = DrawSpawnPoints();
    const auto spawn = [&](const CompetitorPtr &competitor, int32_t point, Tokens &tokens) {
        if (size_t(point) < points.size())
            Spawn(competitor, points[size_t(point)], area, tokens);
    };
    for (int32_t i = 0; i < losing; ++i)
        spawn(losers[size_t(i)], i, losingTokensList);
    // Has to follow the creation of the losers, since it tints the tokens in their list. Winners
    // get no tint.
    if (biscaneClimbSharedAssets)
        TintSplashes(tier);
    for (int32_t i = 0; i < winning; ++i)
        spawn(winners[size_t(i)], losing + i, winningTokensList);
}

const std::vector<Vector2> &BiscaneClimbPlayerTokensBuilder::DrawSpawnPoints() const {
    static const std::vector<Vector2> none;
    // The reference points into the component's own list or to the static empty one, so it stays
    // valid after the call.
    return listSpawnPoints.empty()
               ? none
               : listSpawnPoints[size_t(SharedRandom().NextInt(0, int32_t(listSpawnPoints.size())))].SpawnPointsData;
}

void BiscaneClimbPlayerTokensBuilder::Spawn(const CompetitorPtr &competitor, const Vector2 &place, RectTransform &area,
                                            Tokens &tokens) {
    BiscaneClimbPlayerToken *token = Instantiate(playerTokenTemplate, &area);
    token->GetTransform()->SetPosition(area.TransformPoint({place.x, place.y, 0}));
    token->GetTransform()->SetLocalRotation(Quaternion::Identity);
    tokens.emplace_back(token);
    // A competitor who isn't a bot never reports back, so his token doesn't reach the queue.
    token->Initialize(competitor, Delegate(this, &BiscaneClimbPlayerTokensBuilder::OnTokenReady));
}

void BiscaneClimbPlayerTokensBuilder::OnTokenReady(BiscaneClimbPlayerToken &token) {
    biscaneClimbPlayerTokensProcessor->AddPlayerToken(token, onTokenSetupComplete);
}

void BiscaneClimbPlayerTokensBuilder::TintSplashes(const IBiscaneClimbSubQuestModel &tier) {
    const bool isChampion = tier.SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
    SetTokenVfxColor(isChampion ? biscaneClimbSharedAssets->GetChampionColor()
                                : biscaneClimbSharedAssets->GetTierColor(tier.CurrentTierIndex()));
    // The theme's pool color is applied last and so replaces the tier's; the champions' climb
    // keeps its own.
    if (!isChampion)
        DressClimb(*this, [this](const BiscaneClimbThemeData &theme) { SetTokenVfxColor(theme.poolTintColor); });
}

void BiscaneClimbPlayerTokensBuilder::SetTokenVfxColor(const Color &color) {
    for (const Ref<BiscaneClimbPlayerToken> &token : losingTokensList)
        if (token)
            token->SetVfxColor(color);
    if (mainPlayerToken)
        mainPlayerToken->SetVfxColor(color);
}

void BiscaneClimbPlayerTokensBuilder::Cleanup() {
    for (Tokens *tokens : {&playingTokensList, &losingTokensList, &winningTokensList}) {
        for (const Ref<BiscaneClimbPlayerToken> &token : *tokens) {
            if (!token)
                continue;
            // Keeps a late picture from reporting a token that is about to go.
            token->Cleanup();
            Destroy(token->Host());
        }
        tokens->clear();
    }
    onTokenSetupComplete = {};
    // The queue may still refer to tokens destroyed above, so it is emptied too. The player's own
    // token isn't in the lists, and stays.
    biscaneClimbPlayerTokensProcessor->Cleanup();
    StopAllRoutines();
}

void BiscaneClimbPlayerTokensBuilder::SpawnPoints::Describe(TypeDescription<SpawnPoints> type) {
    type.Fields<&SpawnPoints::SpawnPointsData>();
}
void BiscaneClimbPlayerTokensBuilder::Describe(TypeDescription<BiscaneClimbPlayerTokensBuilder> type) {
    using Self = BiscaneClimbPlayerTokensBuilder;
    // The three token lists and the callback are left out, as they are filled only while running.
    type.Base<Component>()
        .Fields<&Self::playerTokenTemplate, &Self::spawnArea, &Self::maxTokens,
                &Self::biscaneClimbPlayerTokensProcessor, &Self::spawnLayoutGroup, &Self::spawnCountLayoutThreshold,
                &Self::biscaneClimbSharedAssets, &Self::mainPlayerToken, &Self::useSpawnPoints,
                &Self::listSpawnPoints>();
}
DESCRIBED_TYPE(BiscaneClimbPlayerTokensBuilder, "Tarrowby.BiscaneClimbPlayerTokensBuilder")

}
