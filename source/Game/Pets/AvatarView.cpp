/*
 * Hands the view's own scene object to a sprite renderer as its subject, and describes the fields
 * for companion, root and animator.
 */
#include "Game/Pets/AvatarView.h"

#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void AvatarView::DrawInto(Norvex::RenderToSpriteBase &renderer) {
    renderer.SetSubjectInstance(Host(), GetComponent<Norvex::SubjectRenderBounds>());
}

void AvatarView::Describe(TypeDescription<AvatarView> type) {
    type.Base<View>().Fields<&AvatarView::avatar, &AvatarView::root, &AvatarView::animator>();
}
DESCRIBED_TYPE(AvatarView, "Tarrowby.AvatarView")

}
