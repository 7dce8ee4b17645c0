/*
 * Checks the state of tutorials through the tutorial manager, to which each check makes its own
 * reference. Both validators compare the manager's answer with a flag, so that one class covers a
 * condition and its opposite.
 */
#include "Engine/UI/Tutorials/TutorialValidators.h"

#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Foundation/Describe.h"

namespace Norvex {

bool CompletedTutorialValidator::IsValid() {
    const ServiceRef<ITutorialManager> manager;
    // A missing tutorial or manager gives false for either value of hasCompleted.
    return tutorial && manager && manager->HasCompleted(tutorial->Name()) == hasCompleted;
}

bool TutorialRunningValidator::IsDataValid(const IContext *const &) {
    const ServiceRef<ITutorialManager> manager;
    return manager && manager->IsRunning() == isRunning;
}

void CompletedTutorialValidator::Describe(TypeDescription<CompletedTutorialValidator> type) {
    type.Base<AssetValidator>()
        .Fields<&CompletedTutorialValidator::tutorial, &CompletedTutorialValidator::hasCompleted>();
}
void TutorialRunningValidator::Describe(TypeDescription<TutorialRunningValidator> type) {
    type.Base<ContextualAssetValidator>().Fields<&TutorialRunningValidator::isRunning>();
}
DESCRIBED_TYPE(CompletedTutorialValidator, "Norvex.CompletedTutorialValidator")
DESCRIBED_TYPE(TutorialRunningValidator, "Norvex.TutorialRunningValidator")

}
