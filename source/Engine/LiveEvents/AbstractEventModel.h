#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Rewards/RewardSource.h"

namespace Norvex {

// Two interfaces ask for an Id, each in a type of its own, so each has its answer in a class of its own.
namespace Detail {

class IdentifiedEventModel : public AssetComponentHolder, public virtual IEventModel {
public:
    std::string Id() const final { return id; }

protected:
    void SetId(std::string value) { id = std::move(value); }

private:
    std::string id;
};

class EventRewardSource : public IRewardSource {
public:
    std::optional<std::string> Id() const final { return dynamic_cast<const IEventModel &>(*this).Id(); }
};

}

// The base of the models that are copied from designers' templates, one for each event that runs. A model is itself the
// source of the rewards that it grants. It gets its id by SetId.
class AbstractEventModel : public Detail::IdentifiedEventModel, public Detail::EventRewardSource {
public:
    ~AbstractEventModel() override;

    using Detail::IdentifiedEventModel::Id;
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string Context() const override { return std::string(RewardConstants::Context::FREE); }
    IRewardSource *RewardSource() override { return this; }

    static void Describe(TypeDescription<AbstractEventModel> type);

protected:
    // Each of its components that wants to know its model is told.
    void InitializeComponents();

private:
    std::string displayName;
};

}
