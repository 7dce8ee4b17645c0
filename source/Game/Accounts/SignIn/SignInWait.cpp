#include "Game/Accounts/SignIn/AuthInitializer.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows a spinner in place of the sign-in buttons while a sign-in takes long, as on a slow line.
class SignInWait final : public Component {
public:
    static void Describe(TypeDescription<SignInWait> type) {
        type.Base<Component>().Fields<&SignInWait::buttons, &SignInWait::spinner>();
    }

protected:
    void OnUpdate() override {
        const Norvex::ServiceRef<AuthInitializer> accounts;
        const bool isWaiting = accounts && accounts->IsBusy();
        buttons->SetAlpha(isWaiting ? 0.3f : 1);
        spinner->SetActive(isWaiting);
    }

private:
    Ref<CanvasGroup> buttons;
    Ref<SceneObject> spinner;
};
DESCRIBED_TYPE(SignInWait, "Tarrowby.SignInWait")

}
