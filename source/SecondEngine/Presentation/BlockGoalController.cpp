/*
 * Shows how much of a goal is left, and floats the sum of what was just collected over the
 * counter. Examine changes the count that the base class keeps, and VisualRefresh shows either the
 * counter or the tick.
 */
#include "SecondEngine/Presentation/BlockGoalController.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace PuzzleGame::Reference {

void BlockGoalController::Describe(TypeDescription<BlockGoalController> type) {
    type.Base<BaseBlockGoalController>()
        .Fields<&BlockGoalController::checkImage, &BlockGoalController::blockImage, &BlockGoalController::counter,
                &BlockGoalController::floatingTextTemplate, &BlockGoalController::floatingTextDuration>();
}
DESCRIBED_TYPE(BlockGoalController, "Reference.BlockGoalController")

void BlockGoalController::Initialize(const Ref<BlockDefinition> &definition, const TraitFilter &filter,
                                     const Ref<Sprite> &sprite, int32_t amount) {
    blockImage->SetSprite(sprite.Get());
    BaseBlockGoalController::Initialize(definition, filter, sprite, amount);
}

void BlockGoalController::Examine(const Block &block, int32_t amount) {
    if (!Matches(block))
        return;
    SetCount(Count() + amount);
    // While the label exists, its text is the running sum: two calls with -1 show -2. The text
    // must therefore stay a plain number that Parse can read. Later amounts don't prolong the
    // label's life, and once it is gone the sum starts afresh.
    if (floatingText) {
        amount += Parse<int32_t>(floatingText->Text());
    } else {
        floatingText = Instantiate(floatingTextTemplate, counter->GetTransform());
        Destroy(floatingText->Host(), floatingTextDuration);
    }
    floatingText->SetText(ToText(amount));
}

void BlockGoalController::VisualRefresh() {
    BaseBlockGoalController::VisualRefresh();
    counter->SetActive(Count() != 0);
    checkImage->Host()->SetActive(Count() == 0);
}

void BlockGoalController::OnDisabled() {
    if (floatingText)
        Destroy(floatingText->Host());
}

}
