#pragma once

#include "Engine/LiveEvents/AbstractEventModel.h"
#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// An event that runs as long as a timebox does.
class ITimeboxEventModelWrapper {
public:
    using Timebox = ITimeboxService::Timebox;

    virtual ~ITimeboxEventModelWrapper() = default;
    virtual void Initialize(const Timebox &state) = 0;
    virtual const Timebox &State() const = 0;
};

// An event that runs as long as the timebox with the same identifier. Designers make a template, which the manager
// copies.
class AbstractTimeboxModel : public AbstractEventModel, public ITimeboxEventModelWrapper {
public:
    // Subclasses call the base class's function first.
    void Initialize(const Timebox &timebox) override { state = timebox; }
    const Timebox &State() const override { return state; }
    // Called when the player's state has been replaced, with the timebox's record in the new state.
    void Follow(const Timebox &timebox) { state = timebox; }

    bool IsActive() const override { return state->IsActive(); }
    int64_t TimeLeft() const override { return state->TimeLeft() * 1000; }

    static void Describe(TypeDescription<AbstractTimeboxModel> type);

protected:
    void OnEnabled() override;

private:
    std::string identifier;
    Timebox state;
};

struct AbstractTimeboxModelEvent : IGameEvent {
    explicit AbstractTimeboxModelEvent(ITimeboxEventModelWrapper *model = nullptr) : Model(model) {}
    void Reset() override { Model = nullptr; }

    ITimeboxEventModelWrapper *Model;
};
// Sent once the manager's list has the new model.
struct TimeboxModelCreated : AbstractTimeboxModelEvent {
    using AbstractTimeboxModelEvent::AbstractTimeboxModelEvent;
};
struct TimeboxModelRemoved : AbstractTimeboxModelEvent {
    using AbstractTimeboxModelEvent::AbstractTimeboxModelEvent;
};

class ITimeboxModelManager : public virtual IModelManager {};

// Keeps a model for each timebox that has a template, from its start until it is removed.
class TimeboxModelManager : public AbstractModelManager, public ITimeboxModelManager, public Target {
public:
    using Timebox = ITimeboxService::Timebox;
    struct Config {
        std::vector<Ref<AbstractTimeboxModel>> timeboxInstanceTemplates;
    };

    // Models are created once the app is initialised.
    explicit TimeboxModelManager(const Config &config);

    // Returns the model of the timebox with this id, or null. Throws a CastError if the model is not a T.
    template <typename T>
    T *Get(std::string_view key) const {
        return GetById<T>(key);
    }

    static void Describe(TypeDescription<TimeboxModelManager> type);

protected:
    virtual void PopulateEvents();
    virtual void OnEventStart(TimeboxEventStartedEvent &event) { CreateAndAddInstance(event.Model); }
    virtual void OnEventEnd(TimeboxEventFinishedEvent &event) { RemoveInstance(event.Model); }
    // Returns the model that exists already, or a new one; null if there is no template.
    virtual AbstractTimeboxModel *CreateAndAddInstance(const Timebox &timebox);
    // Copies the first template that fits the timebox.
    virtual std::shared_ptr<AbstractTimeboxModel> CreateInstance(const Timebox &timebox);
    virtual void RemoveInstance(const Timebox &timebox);

private:
    void Initialized();

    const std::vector<Ref<AbstractTimeboxModel>> timeboxInstanceTemplates;
};

}
