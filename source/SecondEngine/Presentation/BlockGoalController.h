#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"
#include "SecondEngine/Games/BlockGoals.h"

namespace PuzzleGame::Reference {

// Shows a goal with what is left of it, and a tick once it is reached.
class BlockGoalController final : public BaseBlockGoalController {
public:
    void Initialize(const Ref<BlockDefinition> &definition, const TraitFilter &filter, const Ref<Sprite> &sprite,
                    int32_t amount) override;
    void Examine(const Block &block, int32_t amount) override;
    void VisualRefresh() override;

    static void Describe(TypeDescription<BlockGoalController> type);

protected:
    void OnDisabled() override;

private:
    Ref<Image> checkImage, blockImage;
    Ref<SceneObject> counter;
    // Floats over the counter with the sum of what was just collected.
    Ref<Label> floatingTextTemplate, floatingText;
    // In seconds.
    float floatingTextDuration = 0.5f;
};

}
