#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// A component of an event's model that reminds a player who is about to give a level up of what he would lose.
// Subclasses tell whether there is something to lose; designers set the texts and the panel.
class AbstractLossAversionEventComponent : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }
    virtual bool IsEligible() const = 0;

    // The event's id for LossAversionConfig::GetPriority, such as "treasureHuntV2".
    const std::string &LossAversionModel() const { return lossAversionModel; }
    const std::string &AnalyticsId() const { return analyticsId; }
    const std::string &TitleKey() const { return titleKey; }
    const std::string &DescriptionKey() const { return descriptionKey; }
    // The panel's template, whose root object has a LossAversionView.
    const WeakReference &ViewTemplate() const { return viewTemplate; }

    static void Describe(TypeDescription<AbstractLossAversionEventComponent> type);

private:
    std::string titleKey;
    std::string descriptionKey;
    std::string lossAversionModel;
    WeakReference viewTemplate;
    std::string analyticsId;

    Norvex::IEventModel *eventModel = nullptr;
};

}
