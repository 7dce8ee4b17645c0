/*
 * Filters the disk's contacts so that only a change of object raises a signal, and makes one
 * transform copy another after the frame's updates.
 */
#include "Game/LiveEvents/SugarDrop/PegfallDisk.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

// Collisions and triggers share otherCollider, so either kind resets the other. Touching peg A, A,
// trigger T and A again reports A, T, A.
bool PegfallDisk::IsNew(Collider2D &collider) {
    if (otherCollider == &collider)
        return false;
    otherCollider = &collider;
    return true;
}

void PegfallDisk::OnCollisionEnter(const Contact2D &contact) {
    if (IsNew(*contact.other))
        onDiskCollision.Raise(contact);
}

void PegfallDisk::OnTriggerEnter(Collider2D &other) {
    if (IsNew(other))
        onDiskTrigger.Raise(other);
}

void LocalConstraint::OnLateUpdate() {
    // Either end may be unset, and then the follower stays where it is.
    if (!follower || !leader)
        return;
    follower->SetLocalPosition(leader->LocalPosition());
    follower->SetLocalRotation(leader->LocalRotation());
    follower->SetLocalScale(leader->LocalScale());
}

void PegfallDisk::Describe(TypeDescription<PegfallDisk> type) { type.Base<Component>(); }
void LocalConstraint::Describe(TypeDescription<LocalConstraint> type) {
    type.Base<Component>().Fields<&LocalConstraint::follower, &LocalConstraint::leader>();
}
DESCRIBED_TYPE(PegfallDisk, "Tarrowby.PegfallDisk")
DESCRIBED_TYPE(LocalConstraint, "Tarrowby.LocalConstraint")

}
