#pragma once

#include "Game/Levels/Help/AbstractHintModule.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"

#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Hostside/Scene/SceneObject.h"

namespace MatchGame {
class ResolveEnd;
}

// The kinds of hints.
namespace Tarrowby {

// Lets the two blocks of a possible move blink, each time those of another move.
class MakeMoveHintModule final : public AbstractHintModule {
public:
    struct Settings : AbstractHintModule::Settings {
        Ref<MatchGame::BoardDepthId> depthId;
        Ref<MatchGame::AvailableBoardMovesHelperDefinition> availableBoardMovesHelperDefinition;
        Ref<Norvex::AnimatorViewParameter> animIdle;
        Ref<Norvex::AnimatorViewParameter> animBlink;
        static void Describe(TypeDescription<Settings> type);
    };

    MakeMoveHintModule(const Settings &settings, HintController &hintController, MatchGame::ILevelManager &levelManager)
        : AbstractHintModule(settings, hintController, levelManager), settings(settings) {}

    void StartHintAnimation(int32_t key0, int32_t key1);
    void StopHintAnimation(int32_t key0, int32_t key1);

protected:
    void Reset() override;
    void DoResolveStart() override { foundHintBlocks = false; }
    void DoStopHint() override { StopHintAnimation(animatingBlockKey0, animatingBlockKey1); }
    Routine DoHint() override;

private:
    void FindHintBlocks();
    int32_t KeyAt(const Vector2Int &cell) const;
    // Plays the animation on the block with this key. Returns the key, or -1 if the block has no view.
    int32_t TriggerHint(int32_t key, const Norvex::AnimatorViewParameter *animation) const;

    const Settings settings;
    // All moves on the board as it stands, shuffled.
    std::vector<MatchGame::MatchMaker::Move> hintBlocks;
    bool foundHintBlocks = false;
    size_t hintIndex = 0;
    int32_t animatingBlockKey0 = -1;
    int32_t animatingBlockKey1 = -1;
};

// Lets two neighbours sparkle that would make a combo, from the end of one turn to the beginning of the next.
class ComboSparklingHintModule final : public AbstractHintModule {
public:
    struct Settings : AbstractHintModule::Settings {
        Ref<MatchGame::BoardDepthId> depthId;
        Ref<MatchGame::MatchCombosDefinition> matchCombosDefinition;
        // The lower of two blocks gets sparkleTileTop, and the upper one sparkleTileBottom. Left and right are as
        // named.
        Ref<SceneObject> sparkleTileTop;
        Ref<SceneObject> sparkleTileBottom;
        Ref<SceneObject> sparkleTileLeft;
        Ref<SceneObject> sparkleTileRight;
        static void Describe(TypeDescription<Settings> type);
    };

    ComboSparklingHintModule(const Settings &settings, HintController &hintController,
                             MatchGame::ILevelManager &levelManager)
        : AbstractHintModule(settings, hintController, levelManager), settings(settings),
          matchCombos(settings.matchCombosDefinition) {}

    void StartHintAnimation(int32_t key0, int32_t key1);
    void StopHintAnimation();

protected:
    void Reset() override;
    void DoLevelLoadComplete() override;
    void DoResolveStart() override { showingHint = false; }
    void DoStartHint() override { TryShowHints(); }
    void DoStopHint() override;

private:
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void TryShowHints();
    // The keys of the first two neighbours that would make a combo, by columns from the lower left.
    std::optional<std::pair<int32_t, int32_t>> FindHintBlocks() const;

    const Settings settings;
    MatchGame::MatchCombos matchCombos;
    Ref<SceneObject> sparkle1;
    Ref<SceneObject> sparkle2;
    bool showingHint = false;
};

using MakeMoveHintModuleDefinition = HintModuleDefinitionOf<MakeMoveHintModule>;
using ComboSparklingHintModuleDefinition = HintModuleDefinitionOf<ComboSparklingHintModule>;

}
