/*
 * Registers the binding assets and binder components of the header under fixed type names, one
 * entry for each concrete template instance. The header only forward-declares the canvas and
 * drawing types, so their own headers are included here.
 */
#include "Engine/UI/Binding/Bindings.h"

#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Norvex {

void AnimatorViewParameterEventBinding::Describe(TypeDescription<AnimatorViewParameterEventBinding> type) {
    type.Base<DataAsset>().Fields<&AnimatorViewParameterEventBinding::parameters>();
}

// The two RectTransformBinding types differ: the one in Bindings is a Binding, which
// RectTransformBinder fills, while the other is a ValueBinding set through SetValue.
// ValueEventBinding is registered as EventBinding, not under its alias.
DESCRIBED_TYPE(ButtonBinding, "Norvex.ButtonBinding")
DESCRIBED_TYPE(ButtonBinder, "Norvex.ButtonBinder")
DESCRIBED_TYPE(ImageBinding, "Norvex.ImageBinding")
DESCRIBED_TYPE(ImageBinder, "Norvex.ImageBinder")
DESCRIBED_TYPE(Bindings::RectTransformBinding, "Norvex.Bindings.RectTransformBinding")
DESCRIBED_TYPE(RectTransformBinding, "Norvex.RectTransformBinding")
DESCRIBED_TYPE(RectTransformBinder, "Norvex.RectTransformBinder")
DESCRIBED_TYPE(SpriteRendererBinding, "Norvex.SpriteRendererBinding")
DESCRIBED_TYPE(SpriteRendererBinder, "Norvex.SpriteRendererBinder")
DESCRIBED_TYPE(TransformBinding, "Norvex.TransformBinding")
DESCRIBED_TYPE(TransformBinder, "Norvex.TransformBinder")
DESCRIBED_TYPE(ComponentSetBinding, "Norvex.ComponentSetBinding")
DESCRIBED_TYPE(BoolEventBinding, "Norvex.BoolEventBinding")
DESCRIBED_TYPE(ValueEventBinding, "Norvex.EventBinding")
DESCRIBED_TYPE(AnimatorViewParameterEventBinding, "Norvex.AnimatorViewParameterEventBinding")

}
