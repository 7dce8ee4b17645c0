/*
 * Holds what the badges have in common: appearing on a screen, playing an animation and loading
 * pictures. Appear activates the badge and, only when a level is being quit, starts the animation.
 */
#include "Game/Levels/Badges/ProgressBadges.h"

#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

void AbstractProgressBadge::Appear(int32_t newContext) {
    context = newContext;
    Host()->SetActive(true);
    if (context == ProgressBadgeContext::QUIT_LEVEL && animator)
        StartRoutine(TriggerAnimation());
}

Routine AbstractProgressBadge::TriggerAnimation() {
    // The null test is repeated on each check, because the animator may go away during the wait.
    // The trigger is set only once it exists and is active.
    co_await WaitUntil([this] { return animator && animator->IsActiveAndEnabled(); });
    animator->SetTrigger("Animate");
}

void AbstractProgressBadge::LoadSprite(const std::string &textureName, Image &target) {
    const auto load = Norvex::ServiceRef<ISpriteService>()->TryLoadSprite(textureName, false);
    if (!load)
        return;
    load->WithValue({&target, [&target](const Ref<Sprite> &sprite) {
                         // A load that ends without a sprite also leaves the old picture.
                         if (sprite)
                             target.SetSprite(sprite.Get());
                     }});
}

void AbstractProgressBadge::Describe(TypeDescription<AbstractProgressBadge> type) {
    type.Base<AbstractComponentBinder>().Abstract().Fields<&AbstractProgressBadge::animator>();
}
DESCRIBED_TYPE(AbstractProgressBadge, "Tarrowby.AbstractProgressBadge")

}
