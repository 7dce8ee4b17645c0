#pragma once

#include "Engine/Utilities/Validators.h"

// Two validators that ask about tutorials. Both fail without a tutorial manager.
namespace Norvex {

class TutorialDefinition;

// True if the player has completed the tutorial or, if hasCompleted is false, if he has not.
class CompletedTutorialValidator final : public AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<CompletedTutorialValidator> type);

private:
    Ref<TutorialDefinition> tutorial;
    bool hasCompleted = false;
};

// True while a tutorial is running or, if isRunning is false, while none is.
class TutorialRunningValidator final : public ContextualAssetValidator {
public:
    bool IsDataValid(const IContext *const &context) override;
    static void Describe(TypeDescription<TutorialRunningValidator> type);

private:
    bool isRunning = false;
};

}
