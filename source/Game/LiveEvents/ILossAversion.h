#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

// How a live event reminds a player who is about to give a level up of what he would lose.
namespace Tarrowby {

// A component of the event's model.
class ILossAversionEventComponent {
public:
    virtual ~ILossAversionEventComponent() = default;
    // There is something to lose now.
    virtual bool IsEligible() const = 0;
    // The name by which the configuration ranks it.
    virtual std::string LossAversionModel() const = 0;
    virtual std::string AnalyticsId() const = 0;
    // Its outermost object has an ILossAversionView.
    virtual WeakReference ViewTemplate() const = 0;
};

struct LossAversionViewData {
    ILossAversionEventComponent *LossAversionEventComponent = nullptr;
    Action OnBackButton;
};

class ILossAversionView {
public:
    virtual ~ILossAversionView() = default;
    virtual void Initialize(const LossAversionViewData &data) = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual void HideAndDestroy() = 0;
};

}
