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
    // Which events get a model after a check, and which when their group has come. Without the first none do, without
    // the second all.
    Ref<AbstractPvpCreateModelValidator> PvpControllerCheckCompleteValidator;
    Ref<AbstractPvpCreateModelValidator> PvpControllerGetGroupCompleteValidator;
};

// Keeps a model for each competition whose groups are complete, as long as the backend lists it: a copy of the template
// that its "className" names. It hands the models the rewards that the controller hears of.
class PVPModelManager : public AbstractModelManager, public IPVPModelManager, public Target {
public:
    using Model = std::shared_ptr<AbstractPVPModel>;

    explicit PVPModelManager(const PvpModelManagerData &data);

    static void Describe(TypeDescription<PVPModelManager> type);

protected:
    virtual void OnPVPControllerInitialized(PVPControllerInitialized &event);
    virtual void OnPVPEventRemoved(PVPEventRemoved &event);
    virtual void OnPVPGetGroupComplete(PVPControllerGetGroupComplete &event);
    // The one that there is already, a new one, or none.
    virtual Model CreateAndAddInstance(const std::string &key, const IPVPEvent &pvpEvent);
    virtual Model CreateInstance(const std::string &key, const std::string &className);
    virtual void RemoveInstance(const std::string &key);

private:
    Model Find(std::string_view key) const;
    void CreateForGroup(const std::string &eventId, const IPVPEvent *event);
    // Until then a race that has begun since the last visit was taken for one that hasn't.
    void OnTimeKnown(TimeSpan);
    void OnPVPControllerCheckComplete();
    void OnPVPClaimedIntermediateReward(PVPClaimedIntermediateReward &event);
    void OnPVPClaimedFinalReward(PVPClaimedFinalReward &event);

    const PvpModelManagerData data;
    IPVPController *pvpController = nullptr;
};

}
