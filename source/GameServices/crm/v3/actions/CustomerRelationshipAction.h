#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"
#include "GameServices/crm/v3/UserInteraction.h"

#include <optional>

namespace Hostside {
class SceneObject;
}

namespace gs::crm::v3::actions {

enum class ActionLifecycleState : int32_t { Initializing, NotValid, LoadError, Ready, Started, Cancelled, Completed };
enum class ActionType : int32_t { Custom, Gift, MapBadge, Sale, WebLink, Xpromo, TemplateSale };
enum class CompleteState : int32_t { Canceled, Completed };

struct OnClosedEventArgs {
    std::string Reason;
};

// Something that a campaign does in the game, often with a popup: a gift, a sale, a link. Who asked for it starts it
// once it is ready, one at a time, and disposes of those that it doesn't run.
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
    // The server's name of its kind.
    virtual const std::string &Type() const = 0;
    // What only its kind understands.
    virtual const Dictionary &Data() const = 0;
    virtual const std::string &ActionId() const = 0;
    // Of the check that brought it.
    virtual const std::string &EventId() const = 0;
    virtual const Dictionary &AnalyticsData() const = 0;
    virtual const std::string &TriggerId() const = 0;
    virtual std::optional<int64_t> RunTime() const = 0;
    // The end of the offer, in milliseconds since 1970.
    virtual std::optional<int64_t> EndTs() const = 0;

    virtual void AddUserInteraction(UserInteraction interaction) = 0;
    // The options may be none.
    virtual void AttachTo(Hostside::SceneObject &parent, const Dictionary &options = nullptr) = 0;
    virtual void Start() = 0;
    virtual void Cancel() = 0;
    virtual void Complete() = 0;
    virtual void Hide() = 0;
    virtual void Show() = 0;
    // The state stays as it is. Without a reason it is "method".
    virtual void Close(const OptionalText &reason = {}) = 0;
    virtual bool HasDisplay() const = 0;
    virtual bool HasVideo() const = 0;
    virtual void SetVideoOptions(const Dictionary &options) = 0;
    virtual void ActivateCurrentOrientation() = 0;
    virtual void Dispose() = 0;
};
using CustomerRelationshipActions = std::vector<std::shared_ptr<CustomerRelationshipAction>>;

}
