/*
 * Lets a block's view fall along the waypoints of a command. The handler turns the waypoints'
 * cells into positions, scales the speeds by the board's configuration and hands the request to
 * the view. The request owns a Drop, which is told of the start, the portals and the landing, and
 * answers with animations, masks and sound. The command ends through OnLanded, or at once if there
 * is no view.
 */
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Motion/DropperV2.h"
#include "MatchGame/Presentation/Views/BoardEffects.h"

#include "MatchGame/Commands/MoveCommands.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// Plays the animations and the sound of one fall. Masks crop the block's picture while it passes a portal.
class Drop final : public IDropListener {
public:
    // Takes over single values and keeps no reference to the command. The animator parameters are
    // plain pointers that aren't owned, so they must outlive the fall.
    Drop(const DropBlock &command, BoardController &board, int32_t landingSound, bool animatesPortals,
         Action onComplete)
        : board(&board), animStart(command.animStart), animComplete(command.animComplete),
          animCompleteSpeed(command.animCompleteSpeed), landingSound(landingSound), animatesPortals(animatesPortals),
          onComplete(std::move(onComplete)) {}

    void OnStarted(BlockView &view) override {
        if (IsSwitch())
            view.SetAnimatorParameter(animStart, true);
        else
            view.TriggerAnimation(animStart);
    }

    void OnPortalIn(BlockView &view, const DropWaypoint &waypoint) override {
        // A view that enters a second portal before leaving the first already has the portal mask.
        // Saving that one as usualMask would leave the view cropped after the fall.
        if (view.GetMask() != SpriteMaskInteraction::VisibleInsideMask) {
            usualMask = view.GetMask();
            view.SetMask(SpriteMaskInteraction::VisibleInsideMask);
        }
        if (animatesPortals) {
            Open(waypoint.portalInlet);
            Open(waypoint.portalOutlet);
        }
    }

    void OnPortalOut(BlockView &view) override {
        // The exchange empties usualMask, so a repeated call does nothing. OnLanded relies on
        // this.
        if (usualMask)
            view.SetMask(*std::exchange(usualMask, std::nullopt));
    }

    void OnLanded(BlockView &view, bool isLast) override {
        // Restores the mask if the fall ends before the view has left its portal.
        OnPortalOut(view);
        if (IsSwitch())
            view.SetAnimatorParameter(animStart, false);
        // A landing that isn't the last one completes the command without sound or landing
        // animation.
        if (!isLast)
            return onComplete();
        // The board may disappear during the fall.
        if (board)
            board->PlayAudio(landingSound);
        view.TriggerAnimation(animComplete, onComplete, animCompleteSpeed);
    }

private:
    // Whether animStart is a switch, which stays on as long as the fall lasts.
    bool IsSwitch() const { return dynamic_cast<const Norvex::BoolAnimatorViewParameter *>(animStart) != nullptr; }

    void Open(int32_t portalKey) const {
        const BlockView *view = board ? board->TryGetBlockView(portalKey) : nullptr;
        if (auto *portal = view ? view->GetComponentInChildren<PortalEffectComponent>() : nullptr)
            portal->PlayOpenAnimation();
    }

    const Ref<BoardController> board;
    const Norvex::AnimatorViewParameter *animStart;
    const Norvex::AnimatorViewParameter *animComplete;
    float animCompleteSpeed;
    int32_t landingSound;
    bool animatesPortals;
    Action onComplete;
    std::optional<SpriteMaskInteraction> usualMask;
};

}

class DropBlockHandler final : public Handler<DropBlock> {
public:
    static void Describe(TypeDescription<DropBlockHandler> type) {
        using Self = DropBlockHandler;
        type.Fields<&Self::gravity, &Self::terminal, &Self::landingSound, &Self::animatePortals>();
    }

protected:
    void Handle(DropBlock &command, BoardController &board, const Action &onComplete) override {
        BlockView *view = board.GetBlockView(command.key);
        if (!view)
            return onComplete();
        const BoardConfiguration &configuration = board.GetSimulator().Configuration();
        // The multipliers scale the handler's own values: a gravity of 40 with a multiplier of 1.5
        // gives 60.
        DropRequest request{.waypoints = command.waypoints,
                            .gravity = gravity * configuration.gameplay.dropGravityMultiplier,
                            .terminal = terminal * configuration.gameplay.dropTerminalMultiplier};
        for (DropWaypoint &waypoint : request.waypoints) {
            const Vector3 place = board.View().GetLocalPosition(waypoint.gridKey + waypoint.offset, waypoint.z);
            waypoint.position = place.XY();
            waypoint.zPosition = place.z;
        }
        // Only falls with dropSync get the board's shared manager.
        if (command.dropSync)
            request.syncManager = &board.Part<DropSyncManager>();
        request.listener = std::make_unique<Drop>(command, board, landingSound, animatePortals, onComplete);
        view->Drop(std::move(request));
    }

private:
    // In the board's units and seconds.
    float gravity = 40;
    float terminal = 12;
    int32_t landingSound = 0;
    bool animatePortals = false;
};
DESCRIBED_TYPE(HandlerDefinitionOf<DropBlockHandler>, "MatchGame.DropBlockHandlerDefinition")

}
