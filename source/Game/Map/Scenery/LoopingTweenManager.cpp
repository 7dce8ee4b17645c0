/*
 * Moves sprites along straight ways between two points and starts them over at the end. Init works
 * out each sprite's way, speed and starting place, and OnUpdate then only advances lerpValue and
 * places the sprite. Nothing moves until Init has set initialized, and after Disable it has to be
 * called again. Init expects both points and every target to be set.
 */
#include "Game/Map/Scenery/LoopingTweenManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

float LoopingTweenManager::RandomizeSpeed(float speed) {
    // A speed of 2 gives a value between 1.4 and 2.6.
    return speed + speed * 0.3f * SharedRandom().NextFloat(-1, 1);
}

// Takes one coordinate from the point and keeps the others. For X, a sprite at (5, 3, 0) and a
// point at x = -10 give (-10, 3, 0). Local positions are mixed here, so sprites and points need
// parents with matching coordinates.
Vector3 LoopingTweenManager::LevelWith(const Transform &point, Vector3 position) const {
    if (axis == Axis::None || axis == Axis::X)
        position.x = point.LocalPosition().x;
    else if (axis == Axis::Y)
        position.y = point.LocalPosition().y;
    else if (axis == Axis::Z)
        position.z = point.LocalPosition().z;
    return position;
}

void LoopingTweenManager::Init() {
    for (LoopingTransform &each : targetTrans) {
        each.lerpValue = SharedRandom().NextFloat(0, 1);
        each.speed = RandomizeSpeed(each.baseSpeed);
        each.startPos = LevelWith(*startPoint, each.target->GetTransform()->LocalPosition());
        // Built from startPos, so both ends differ only along the axis and the sprite keeps its
        // own height or depth.
        each.endPos = LevelWith(*endPoint, each.startPos);
        each.target->SetEnabled(true);
    }
    initialized = true;
    SetEnabled(true);
}

void LoopingTweenManager::Disable() {
    for (const LoopingTransform &each : targetTrans)
        each.target->SetEnabled(false);
    initialized = false;
    SetEnabled(false);
}

// The clouds stop for good only if the component itself is disabled. If a popup has hidden the world, they drift on
// when the world is shown again.
void LoopingTweenManager::OnDisabled() { initialized = initialized && IsEnabled(); }

void LoopingTweenManager::OnUpdate() {
    if (!initialized)
        return;
    for (LoopingTransform &each : targetTrans) {
        // Tested before the sprite is placed, so it is never drawn beyond its end. Each new round
        // gets a newly varied speed.
        if (each.lerpValue > 1) {
            each.lerpValue = 0;
            each.speed = RandomizeSpeed(each.baseSpeed);
        }
        each.target->GetTransform()->SetLocalPosition(Math::Lerp(each.startPos, each.endPos, each.lerpValue));
        // lerpValue is a share of the way, not a distance: a speed of 0.1 takes 10 seconds,
        // however far apart the points are.
        each.lerpValue += FrameTime::Delta() * each.speed;
    }
}

void LoopingTweenManager::LoopingTransform::Describe(TypeDescription<LoopingTransform> type) {
    // The other members are left out, since Init calculates them.
    type.Fields<&LoopingTransform::target, &LoopingTransform::baseSpeed>();
}
void LoopingTweenManager::Describe(TypeDescription<LoopingTweenManager> type) {
    using Self = LoopingTweenManager;
    type.Base<Component>().Fields<&Self::startPoint, &Self::endPoint, &Self::axis, &Self::targetTrans>();
}
DESCRIBED_ENUM(LoopingTweenManager::Axis, "Tarrowby.LoopingTweenManager.Axis",
               {"None", LoopingTweenManager::Axis::None}, {"X", LoopingTweenManager::Axis::X},
               {"Y", LoopingTweenManager::Axis::Y}, {"Z", LoopingTweenManager::Axis::Z})
DESCRIBED_TYPE(LoopingTweenManager, "Tarrowby.LoopingTweenManager")

}
