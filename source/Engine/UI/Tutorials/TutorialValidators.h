#pragma once

#include "Engine/Utilities/Validators.h"

// Conditions on tutorials. Neither holds where there is no tutorial manager.
namespace Norvex {

class TutorialDefinition;

// The player has been through this tutorial, or has not.
class CompletedTutorialValidator final : public AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<CompletedTutorialValidator> type);

private:
    Ref<TutorialDefinition> tutorial;
    bool hasCompleted = false;
};

// Any tutorial is running, or none is.
class TutorialRunningValidator final : public ContextualAssetValidator {
public:
    bool IsDataValid(const IContext *const &context) override;
    static void Describe(TypeDescription<TutorialRunningValidator> type);

private:
    bool isRunning = false;
};

}
