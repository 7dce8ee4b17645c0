#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Rewards/RewardSource.h"

namespace Norvex {

// IEventModel and IRewardSource both declare an Id(), with different return types, so each is implemented in a class of
// its own.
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

// The base class of events' models, which are copied from designers' templates. A model is the source of the rewards
// that it grants. Subclasses set its id with SetId.
class AbstractEventModel : public Detail::IdentifiedEventModel, public Detail::EventRewardSource {
public:
    ~AbstractEventModel() override;

    using Detail::IdentifiedEventModel::Id;
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string Context() const override { return std::string(RewardConstants::Context::FREE); }
    IRewardSource *RewardSource() override { return this; }

    static void Describe(TypeDescription<AbstractEventModel> type);

protected:
    // Passes this model to each of its components that is an IEventModelHolder.
    void InitializeComponents();

private:
    std::string displayName;
};

}
