#include "MatchGame/Presentation/Handlers/InstantHandler.h"

#include "MatchGame/Commands/BlockSpringDynamics.h"

#include "Engine/UI/Motion/Tween.h"
#include "Hostside/Frames/FrameTime.h"

namespace MatchGame {

namespace {

// How fast a pushed block moves and turns: each frame covers FollowSpeed * deltaTime of the remaining way.
constexpr float FollowSpeed = 10;
// Upper limits for what designers set.
constexpr float MaxForce = 20;
constexpr float MaxTurn = 20;

}

// Lets blocks jolt away from an effect and spring back. Only an inner part of each block's view moves. This component
// sits on the board's view.
class BlockSpringDynamicsController final : public Component {
public:
    void ActivateSpring(const BlockSpringDynamicsData &data, BlockView &view, const Vector3 &origin);
    static void Describe(TypeDescription<BlockSpringDynamicsController> type) { type.Base<Component>(); }

private:
    struct BlockSprings {
        const BlockSpringDynamicsData *data;
        Ref<BlockView> blockView;
        // The invisible object from which the block is pushed away, and the tween that moves this object.
        Ref<Transform> tweenTarget;
        std::shared_ptr<Norvex::Tween> springTween;
        // The rotation of the view's inner part at the beginning.
        Quaternion startRotationOffset;

        void Push(float deltaTime);
        void Relax(float deltaTime);
        bool IsAtRest() const;
    };

    void OnUpdate() override;
    void OnLateUpdate() override;

    std::vector<BlockSprings> activeSprings;
};

void BlockSpringDynamicsController::ActivateSpring(const BlockSpringDynamicsData &data, BlockView &view,
                                                   const Vector3 &origin) {
    if (!view.dynamicsTransform || !data.dynamicsTween)
        return;
    BlockSprings &spring = activeSprings.emplace_back(BlockSprings{.data = &data, .blockView = &view});
    // An earlier spring may still turn the block. The block's rotation at rest is then copied from that spring.
    const auto isSame = [&](const BlockSprings &other) { return other.blockView == &view; };
    const auto first = std::ranges::find_if(activeSprings, isSame);
    spring.startRotationOffset =
        &*first == &spring ? view.dynamicsTransform->LocalRotation() : first->startRotationOffset;

    Transform *target =
        SceneObject::New("BlockSpringDynamicsTweenTarget", view.GetTransform()->Parent())->GetTransform();
    const Vector3 direction = (view.GetTransform()->LocalPosition() - origin).Normalized();
    spring.tweenTarget = target;
    spring.springTween = data.dynamicsTween->CreateTween();
    spring.springTween->Activate(*target, origin, origin + direction * static_cast<float>(data.range));
}

void BlockSpringDynamicsController::OnUpdate() {
    for (BlockSprings &spring : activeSprings) {
        if (spring.blockView && spring.springTween->IsActive())
            spring.Push(FrameTime::Delta());
    }
}

void BlockSpringDynamicsController::OnLateUpdate() {
    for (BlockSprings &spring : activeSprings) {
        if (spring.blockView)
            spring.Relax(FrameTime::Delta());
    }
    std::erase_if(activeSprings, [](const BlockSprings &spring) {
        const bool isOver = !spring.blockView || spring.IsAtRest();
        if (isOver && spring.tweenTarget)
            Destroy(spring.tweenTarget->Host());
        return isOver;
    });
}

void BlockSpringDynamicsController::BlockSprings::Push(float deltaTime) {
    springTween->Step(deltaTime);
    Transform &inner = *blockView->dynamicsTransform;
    const Transform &block = *inner.Parent();
    const float follow = Math::Clamp01(FollowSpeed * deltaTime);

    const Vector3 away = block.Position() - tweenTarget->Position();
    const Vector3 towardsViewer = block.Forward() * Math::Dot(away, block.Forward());
    const float force = std::clamp(1 - (away - towardsViewer).Magnitude(), 0.0f, MaxForce);
    // Starts from where the block is now: it may have begun to fall.
    const Vector3 aim = block.Position() + (away - towardsViewer * 2) * (force * (1 - follow));
    inner.SetPosition(Math::Lerp(inner.Position(), aim, follow));

    const float turn = std::clamp(data->rotationMagnitude - data->rotationResistance, 0.0f, MaxTurn);
    const Vector3 tilt = Quaternion::LookRotation(Vector3::Forward - inner.LocalPosition()).EulerAngles();
    const Vector3 signedTilt(Math::DeltaAngle(0, tilt.x), Math::DeltaAngle(0, tilt.y), Math::DeltaAngle(0, tilt.z));
    const Quaternion wanted = Quaternion::Euler(signedTilt * turn) * startRotationOffset;
    inner.SetLocalRotation(Math::Lerp(inner.LocalRotation(), wanted, follow));
}

void BlockSpringDynamicsController::BlockSprings::Relax(float deltaTime) {
    Transform &inner = *blockView->dynamicsTransform;
    Vector3 place = Math::Lerp(inner.LocalPosition(), Vector3::Zero, data->returnToOriginalPositionSpeed * deltaTime);
    place.z = std::clamp(place.z, -data->maxZMovement, data->minZMovement);
    inner.SetLocalPosition(place);
    inner.SetLocalRotation(
        Math::Lerp(inner.LocalRotation(), startRotationOffset, data->returnToOriginalOrientationSpeed * deltaTime));
}

bool BlockSpringDynamicsController::BlockSprings::IsAtRest() const {
    const Transform &inner = *blockView->dynamicsTransform;
    return !springTween->IsActive() && inner.LocalPosition().Magnitude() < 1e-3f &&
           inner.LocalRotation() == startRotationOffset;
}

namespace {

void StartSprings(const BlockSpringDynamics &command, BoardController &board) {
    auto *controller = board.View().GetOrAddComponent<BlockSpringDynamicsController>();
    const Vector3 origin = board.View().GetLocalPosition(command.cubeKey);
    for (int32_t key : command.blockKeys) {
        if (BlockView *view = board.TryGetBlockView(key))
            controller->ActivateSpring(*command.data, *view, origin);
    }
}

}

DESCRIBED_TYPE(InstantHandlerDefinition<&StartSprings>, "MatchGame.BlockSpringDynamicsHandlerDefinition")

}
