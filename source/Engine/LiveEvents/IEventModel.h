#pragma once

#include <string>
#include <string_view>

// What others may know of an event that runs for a time.
namespace Norvex {

// A model whose configuration carries values of the designers' own.
class IHasConfigData {
public:
    virtual ~IHasConfigData() = default;
    virtual std::string ConfigData(std::string_view key, std::string_view defaultValue) const = 0;
};

class IEventModel {
public:
    virtual ~IEventModel() = default;
    virtual std::string Id() const = 0;
    virtual bool IsActive() const = 0;
};

// The kinds of events: a task for the player alone, a competition, and one that the server keeps for this player.
class IQuestModel : public IEventModel, public IHasConfigData {};
class IPVPModel : public IEventModel {
public:
    // Empty while it has no competition.
    virtual std::string PvpEventClassName() const = 0;
};
class ILegacyGemModel : public IEventModel {
public:
    virtual std::string UserEventClassName() const = 0;
};

// A designers' component of a model that wants to know its model. The model outlives it.
class IEventModelHolder {
public:
    virtual ~IEventModelHolder() = default;
    virtual IEventModel *EventModel() const = 0;
    virtual void SetEventModel(IEventModel *model) = 0;
};

}
