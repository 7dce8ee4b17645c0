/*
 * Relays a tier number through an interface reference, so it needs to know nothing of the concrete
 * popup. Describe() lists both the reference and the method; as long as no popup is set, a call
 * does nothing.
 */
#include "Game/LiveEvents/SugarRush/ISugarStreakPopup.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Passes the calls of an animation on to the popup that it plays in.
class SugarStreakAnimationEventProxy final : public Component {
public:
    void SetTierSprite(int32_t tier) {
        if (sugarStreakPopup)
            sugarStreakPopup->SetTierSprite(tier);
    }

    static void Describe(TypeDescription<SugarStreakAnimationEventProxy> type) {
        using Self = SugarStreakAnimationEventProxy;
        type.Base<Component>().Fields<&Self::sugarStreakPopup>().Methods<&Self::SetTierSprite>();
    }

private:
    Ref<ISugarStreakPopup> sugarStreakPopup;
};
DESCRIBED_TYPE(SugarStreakAnimationEventProxy, "Tarrowby.SugarStreakAnimationEventProxy")

}
