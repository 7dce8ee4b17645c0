#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/UI/Tutorials/ITutorialManager.h"

namespace Tarrowby {

using namespace Norvex;

// Valid while a tutorial runs, or with "inverseCheck" while none does. Never valid if the game has no tutorials.
class IsTutorialActiveValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto tutorials = FindService<ITutorialManager>();
        return tutorials && tutorials->IsRunning() != inverseCheck;
    }

    static void Describe(TypeDescription<IsTutorialActiveValidator> type) {
        type.Base<AssetValidator>().Fields<&IsTutorialActiveValidator::inverseCheck>();
    }

private:
    bool inverseCheck = false;
};
DESCRIBED_TYPE(IsTutorialActiveValidator, "Tarrowby.IsTutorialActiveValidator")

}
