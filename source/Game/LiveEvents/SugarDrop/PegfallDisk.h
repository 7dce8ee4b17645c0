#pragma once

#include "Hostside/Physics/Collider2D.h"

namespace Tarrowby {

// Belongs on the disk of a board. Reports what the disk touches, but not the same object twice in a row.
class PegfallDisk final : public Component, public IContactListener {
public:
    Signal<PegfallDisk, const Contact2D &> onDiskCollision;
    Signal<PegfallDisk, Collider2D &> onDiskTrigger;

    void OnCollisionEnter(const Contact2D &contact) override;
    void OnTriggerEnter(Collider2D &other) override;

    static void Describe(TypeDescription<PegfallDisk> type);

private:
    bool IsNew(Collider2D &collider);

    Ref<Collider2D> otherCollider;
};

// Copies the leader's local position, rotation and scale to the follower in each frame.
class LocalConstraint final : public Component {
public:
    Ref<Transform> follower;
    Ref<Transform> leader;

    static void Describe(TypeDescription<LocalConstraint> type);

private:
    void OnLateUpdate() override;
};

}
