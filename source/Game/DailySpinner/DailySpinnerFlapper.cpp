/*
 * Answers physics contacts of the flapper with a sound and a vibration. The two are independent:
 * each has its own definition, and a missing one is skipped without affecting the other.
 */
#include "Engine/Haptics/VibrationService.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Physics/Collider2D.h"

namespace Tarrowby {

using namespace Norvex;

// The flapper, against which the wheel's pegs knock. Each knock is heard and felt.
class DailySpinnerFlapper final : public Component, public IContactListener {
public:
    void OnCollisionEnter(const Contact2D &contact) override {
        // Only a circle collider makes a sound, whereas the vibration below follows any contact.
        if (impactSound && dynamic_cast<const CircleCollider2D *>(contact.other))
            Services::Sound()->PlaySound(impactSound.Get());
        if (impactVibration)
            impactVibration->Vibrate();
    }

    static void Describe(TypeDescription<DailySpinnerFlapper> type) {
        type.Base<Component>().Fields<&DailySpinnerFlapper::impactSound, &DailySpinnerFlapper::impactVibration>();
    }

private:
    // Both may be left empty, which turns off that effect.
    Ref<SoundDefinition> impactSound;
    Ref<VibrationDefinition> impactVibration;
};
DESCRIBED_TYPE(DailySpinnerFlapper, "Tarrowby.DailySpinnerFlapper")

}
