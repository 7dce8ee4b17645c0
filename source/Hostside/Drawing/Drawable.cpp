/*
 * Signs drawables and sorting groups in and out with the current Painter as they are enabled and
 * disabled. Drawables hand themselves over whole, while groups are entered in a map under their
 * host object.
 */
#include "Hostside/Drawing/Drawable.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {

DESCRIBED_ENUM(SpriteMaskInteraction, "Hostside.SpriteMaskInteraction", {"None", SpriteMaskInteraction::None},
               {"VisibleInsideMask", SpriteMaskInteraction::VisibleInsideMask},
               {"VisibleOutsideMask", SpriteMaskInteraction::VisibleOutsideMask})

void Drawable::Describe(TypeDescription<Drawable> type) {
    type.Base<Component>().Abstract().Fields<&Drawable::sortingLayer, &Drawable::sortingOrder>();
}
DESCRIBED_TYPE(Drawable, "Hostside.Drawable")

void Drawable::OnEnabled() { Painter::Current().Add(*this); }

void Drawable::OnDisabled() { Painter::Current().Remove(*this); }

Vector3 Drawable::SortingPoint() const { return GetTransform()->LocalToWorld().Position(); }

void SortingGroup::Describe(TypeDescription<SortingGroup> type) {
    type.Base<Component>().Fields<&SortingGroup::sortingLayer, &SortingGroup::sortingOrder>();
}
DESCRIBED_TYPE(SortingGroup, "Hostside.SortingGroup")

void SortingGroup::OnEnabled() {
    Painter &painter = Painter::Current();
    painter.groups.emplace(Host(), this);
    // The count goes up on entering and on leaving. A drawable keeps a pointer to its group
    // together with such a count, so a change tells that the pointer may be outdated.
    ++painter.groupChanges;
}

void SortingGroup::OnDisabled() {
    Painter &painter = Painter::Current();
    painter.groups.erase(Host());
    ++painter.groupChanges;
}

}
