#pragma once

#include "GameServices/crm/v3/actions/BaseAction.h"

namespace gs::crm::v3::actions {

// A badge on the map: a tap starts its linked action, such as a sale. Once that has started, Show, Hide and Close act
// on it instead of the badge, and the badge ends with it. Dispose must be called when the map goes.
class MapBadgeAction final : public BaseAction {
public:
    enum class MapBadgeLifecycleState : int32_t { MapBadgeDisplay, LinkedActionDisplay };

    static constexpr std::string_view TYPE = "mapBadge";

    ~MapBadgeAction() override { EndLife(); }

    // Called before the linked action starts, which is some time after the tap. If it returns false, the badge stays as
    // it was. May be empty.
    Delegate<bool()> MayStartLinkedAction;

    MapBadgeLifecycleState MapBadgeState() const { return mapBadgeState; }
    const std::shared_ptr<CustomerRelationshipAction> &LinkedAction() const { return linkedAction; }

    Signal<MapBadgeAction> OnMapBadgeClicked;
    Signal<MapBadgeAction> OnLinkedActionStarted;
    Signal<MapBadgeAction> OnLinkedActionCancelled;
    Signal<MapBadgeAction> OnLinkedActionCompleted;
    // Raised when the linked action is closed before it has ended. Its purchase may still be pending, but the badge no
    // longer follows it.
    Signal<MapBadgeAction, const OnClosedEventArgs &> OnLinkedActionClosed;

    actions::ActionType ActionType() const override { return actions::ActionType::MapBadge; }
    popup::CustomerRelationshipPopup *GetPopup() const override;
    void AttachTo(Hostside::SceneObject &parent, const popup::PopupAttachmentOptions &options = {}) override;
    void Hide() override;
    void Show() override;
    void Close(const OptionalText &reason = {}) override;
    void Dispose() override;

    static void Describe(TypeDescription<MapBadgeAction> type);

protected:
    void Setup() override;
    void HandleAction(const std::string &action, const OptionalText &target) override;
    void CompleteAction(tracking::TrackingEvent &trackingEvent) override;

private:
    bool ShowsLinkedAction() const { return mapBadgeState == MapBadgeLifecycleState::LinkedActionDisplay; }
    void OnLinkedSettled();
    void FollowSetup(ActionLifecycleState linkedState);
    void OnLinkedCancelled();
    void OnLinkedCompleted();
    void OnLinkedClosed(const OnClosedEventArgs &args);
    void FollowLinkedAction();
    void ForgetLinkedAction();

    std::shared_ptr<CustomerRelationshipAction> linkedAction;
    MapBadgeLifecycleState mapBadgeState = MapBadgeLifecycleState::MapBadgeDisplay;
    // Whether the linked action has been completed, which completes the badge, too.
    bool isEnding = false;
    bool isDisposed = false;
};

}
