#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Signal.h"
#include "GameServices/crm/v3/UserInteraction.h"
#include "GameServices/crm/v3/popup/CustomerRelationshipPopup.h"

#include <optional>

namespace gs::crm::v3::actions {

enum class ActionLifecycleState : int32_t { Initializing, NotValid, LoadError, Ready, Started, Cancelled, Completed };
enum class ActionType : int32_t { Custom, Gift, MapBadge, Sale, WebLink, Xpromo, TemplateSale };
enum class CompleteState : int32_t { Canceled, Completed };

struct OnClosedEventArgs {
    std::string Reason;
};

// Something that a campaign does in the game, often with a popup: a gift, a sale, a link. Whoever asks for actions gets
// all that are ready, starts one at most, and disposes of the others.
class CustomerRelationshipAction {
public:
    virtual ~CustomerRelationshipAction() = default;

    Signal<CustomerRelationshipAction> OnNotValid;
    Signal<CustomerRelationshipAction> OnLoadError;
    Signal<CustomerRelationshipAction> OnReady;
    Signal<CustomerRelationshipAction> OnStarted;
    Signal<CustomerRelationshipAction> OnCancelled;
    Signal<CustomerRelationshipAction> OnCompleted;
    Signal<CustomerRelationshipAction> OnHidden;
    Signal<CustomerRelationshipAction> OnShown;
    Signal<CustomerRelationshipAction, const OnClosedEventArgs &> OnClosed;

    virtual ActionLifecycleState State() const = 0;
    // The server's name for this type of action.
    virtual const std::string &Type() const = 0;
    // The definition's "data". What it contains depends on the type.
    virtual const Dictionary &Data() const = 0;
    virtual const std::string &ActionId() const = 0;
    // The same for all actions that came with one answer of the server.
    virtual const std::string &EventId() const = 0;
    virtual const Dictionary &AnalyticsData() const = 0;
    virtual const std::string &TriggerId() const = 0;
    virtual std::optional<int64_t> RunTime() const = 0;
    // The end of the offer, in milliseconds since 1970.
    virtual std::optional<int64_t> EndTs() const = 0;

    // Null if the action has no display.
    virtual popup::CustomerRelationshipPopup *GetPopup() const = 0;
    virtual void AddUserInteraction(UserInteraction interaction) = 0;
    // Must be called before Start.
    virtual void AttachTo(Hostside::SceneObject &parent, const popup::PopupAttachmentOptions &options = {}) = 0;
    virtual void Start() = 0;
    virtual void Cancel() = 0;
    virtual void Complete() = 0;
    virtual void Hide() = 0;
    virtual void Show() = 0;
    // Closes the display, but doesn't change State(). The default reason is "method".
    virtual void Close(const OptionalText &reason = {}) = 0;
    virtual bool HasDisplay() const = 0;
    virtual bool HasVideo() const = 0;
    virtual void SetVideoOptions(const popup::VideoOptions &options) = 0;
    virtual void ActivateCurrentOrientation() = 0;
    // Closes the action's display without raising OnClosed.
    virtual void Dispose() = 0;

protected:
    template <typename... Args>
    static void Raise(const Signal<CustomerRelationshipAction, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};
using CustomerRelationshipActions = std::vector<std::shared_ptr<CustomerRelationshipAction>>;

// The functions of an action that only the client's own services use.
class InternalCustomerRelationshipAction : public CustomerRelationshipAction {
public:
    virtual actions::ActionType ActionType() const = 0;
    // The id is the same for all actions of one check.
    virtual const Uuid &TriggerCheckUUID() const = 0;
    // In milliseconds since 1970.
    virtual std::optional<int64_t> ActionStartTs() const = 0;
    virtual const v3::UserInteractions &UserInteractions() const = 0;
};

}
