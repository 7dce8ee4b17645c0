#pragma once

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/LiveEvents/Pvp/AbstractPVPModel.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/LiveEvents/Pvp/PVPValidators.h"

#include "Foundation/Time.h"

#include <memory>

namespace Norvex {

struct PvpModelManagerData {
    std::vector<Ref<AbstractPVPModel>> ModelInstanceTemplates;
    // The first validator chooses the events that get a model as soon as they are listed; null chooses none. The other
    // one chooses those that get a model once their group has arrived; null chooses all.
    Ref<AbstractPvpCreateModelValidator> PvpControllerCheckCompleteValidator;
    Ref<AbstractPvpCreateModelValidator> PvpControllerGetGroupCompleteValidator;
};

// Keeps a model for each competition that the backend lists, once its groups are complete. The competition's
// "className" names the template that is copied. Passes rewards from the controller to the models.
class PVPModelManager : public AbstractModelManager, public IPVPModelManager, public Target {
public:
    using Model = std::shared_ptr<AbstractPVPModel>;

    explicit PVPModelManager(const PvpModelManagerData &data);

    static void Describe(TypeDescription<PVPModelManager> type);

protected:
    virtual void OnPVPControllerInitialized(PVPControllerInitialized &event);
    virtual void OnPVPEventRemoved(PVPEventRemoved &event);
    virtual void OnPVPGetGroupComplete(PVPControllerGetGroupComplete &event);
    // Returns the existing model of the event, or a new one. Returns null if the event's groups aren't complete yet, or
    // if no model could be created, which is logged.
    virtual Model CreateAndAddInstance(const std::string &key, const IPVPEvent &pvpEvent);
    virtual Model CreateInstance(const std::string &key, const std::string &className);
    virtual void RemoveInstance(const std::string &key);

private:
    Model Find(std::string_view key) const;
    void CreateForGroup(const std::string &eventId, const IPVPEvent *event);
    // Creates the models of competitions that have begun since the last visit. The servers' time must be known to tell
    // which have begun.
    void OnTimeKnown(TimeSpan);
    void OnPVPControllerCheckComplete();
    void OnPVPClaimedIntermediateReward(PVPClaimedIntermediateReward &event);
    void OnPVPClaimedFinalReward(PVPClaimedFinalReward &event);

    const PvpModelManagerData data;
    IPVPController *pvpController = nullptr;
};

}
