#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Hostside {
class SceneObject;
}

namespace Tarrowby {

// Drives the bar of one event on the map.
class IEventProgressBarViewController {
public:
    virtual ~IEventProgressBarViewController() = default;
    // Called before each showing.
    virtual void Initialize(Norvex::IEventModel &eventModel, Hostside::SceneObject &viewInstance) = 0;
    virtual void Show() = 0;
    virtual void Dismiss() = 0;
    // Whether the bar plays something that must not be cut short for another event.
    virtual bool IsPresenting() const = 0;
};

// The component with which an event may show a progress bar on the map's home page. The event also has to be an
// IPriority.
class EventProgressBarDefinition : public DataAsset, public Norvex::IEventModelHolder {
public:
    const WeakReference &ViewTemplateReference() const { return viewTemplateReference; }
    Norvex::IEventModel *EventModel() const override = 0;
    void SetEventModel(Norvex::IEventModel *model) override = 0;
    // Whether the event wants the bar now.
    virtual bool ShouldDisplay() const = 0;
    virtual std::unique_ptr<IEventProgressBarViewController> CreateProgressBarViewController() const = 0;

    static void Describe(TypeDescription<EventProgressBarDefinition> type);

private:
    WeakReference viewTemplateReference;
};

}
