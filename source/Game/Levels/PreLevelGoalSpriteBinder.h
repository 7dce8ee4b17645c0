#pragma once

#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace MatchGame {
class BlockDetector;
}

namespace Tarrowby {

// One goal on a card: its picture, and how much of it there is to do.
class PreLevelGoal final : public Component {
public:
    void Show(const MatchGame::BlockDetector &goal, int32_t left);

    static void Describe(TypeDescription<PreLevelGoal> type);

private:
    Ref<Image> icon;
    Ref<Label> count;
    // In place of the number when nothing is left.
    Ref<SceneObject> check;
};

// The goals of the level that was chosen.
class PreLevelGoalSpriteBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PreLevelGoalSpriteBinder> type);

private:
    std::vector<Ref<PreLevelGoal>> goals;
    // How they stand in the level that is loaded, and not as it begins.
    bool displayIncompleteGoals = false;
};

}
