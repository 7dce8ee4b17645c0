/*
 * Builds a level's board controller with its views and block goals, so that a test can drive the
 * rules and look at what is shown. LevelNumbered loads the definition, and the constructor of
 * PresentedLevel does the whole setup. Views and rules are both reached through the one controller
 * that the object holds, so callers should not keep the returned references longer than the
 * object.
 */
#pragma once

#include "Game/Levels/LevelDefinition.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Levels/SimplePlayer.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

#include <gtest/gtest.h>

namespace MatchGame {

// The number is padded to three digits, so 7 loads levels/007.
inline Ref<Tarrowby::LevelDefinition> LevelNumbered(int32_t number) {
    return ContentLoader::Current().Load<Tarrowby::LevelDefinition>(Format("levels/{0:000}", number));
}

// The board of one of the game's levels with all its views and goals, but without the game around it.
class PresentedLevel {
public:
    PresentedLevel(Tarrowby::LevelDefinition &level, int32_t seed, const BoardInit &init = {})
        : controller(level.CreateBoardController(seed, init)) {
        // The overrides and the goal view set go in before FinalizeBoard, and the goal views are
        // initialized last, when their set is already on the board.
        LevelSimulator::ApplyPropertyOverrides(Rules());
        const auto goals = ContentLoader::Current().Load<Template>("board/views/Goals");
        Board().blockGoalViewSets.push_back(Instantiate(goals->Root())->GetComponent<BlockGoalViewSet>());
        Board().FinalizeBoard(true);
        Board().InitializeBlockGoalViews();
    }

    BoardController &Board() const { return *controller->CurrentBoard(); }
    Simulator &Rules() const { return Board().GetSimulator(); }
    // Expects that every block has its view, in the block's cell.
    void ExpectViewsInPlace() const {
        Rules().Board().ForEachBlock([&](const BlockModel &block) {
            // ASSERT_TRUE leaves only the lambda, so a missing view skips the distance check of
            // its own block and the other blocks are still visited.
            ASSERT_TRUE(Board().HasBlockView(block.key)) << block.ToString();
            const Vector3 way = Board().GetBlockPosition(block.key) - Board().View().GetWorldPosition(block.cubeKey);
            EXPECT_LT(way.Magnitude(), 0.001f) << block.ToString();
        });
    }
    bool IsOver() const { return Rules().CurrentMoveCount() <= 0 || Rules().GetBlockGoalSet()->IsComplete(); }

private:
    std::shared_ptr<IBoardController> controller;
};

}
