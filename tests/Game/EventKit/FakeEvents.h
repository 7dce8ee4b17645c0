/*
 * Provides event models whose answers are plain fields that a test can set, and a manager that
 * owns them. The macro pairs each getter with a field, and the models start active with time left.
 * Events added to the manager are listed in the order they were added.
 */
#pragma once

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/IEventModelManager.h"

// Implements a getter of an interface with a field whose name begins with "the", as in model.theTimeLeft = 0.
#define FAKE_PROPERTY(Type, Name)                                                                                      \
    Type the##Name{};                                                                                                  \
    Type Name() const override { return the##Name; }

namespace Tarrowby {

// An active event. To add other interfaces, derive a class from this one and from them.
struct FakeEventModel : virtual Norvex::IEventModel {
    // The macro initializes its fields to false and 0, so the defaults of a running event are set
    // here.
    FakeEventModel() {
        theIsActive = true;
        theTimeLeft = 1000;
    }
    const std::vector<Owned<DataAsset>> &Components() const override { return components; }

    FAKE_PROPERTY(std::string, Id)
    FAKE_PROPERTY(bool, IsActive)
    FAKE_PROPERTY(int64_t, TimeLeft)
    std::vector<Owned<DataAsset>> components;
};

struct FakeStandardizedEvent : FakeEventModel, Norvex::IStandardizedEventLayer {
    FAKE_PROPERTY(Norvex::PlayerFacingStates, CurrentState)
    FAKE_PROPERTY(bool, MustPopOnActivate)
    FAKE_PROPERTY(bool, MustPopOnDeactivate)
    FAKE_PROPERTY(bool, IsOnLowTime)
    FAKE_PROPERTY(bool, HasTerminationBlockers)
    void StartEvent() override {}
    // Only raises the notification. CurrentState and IsActive stay as they were unless the test
    // changes them.
    void TerminateEvent() override { RaiseTerminated(); }
};

struct FakeEventModelManager : Norvex::IEventModelManager {
    // T must have the field theId, as classes derived from FakeEventModel do. The returned
    // reference stays valid when more events are added, because the vector holds pointers and not
    // the models themselves.
    template <typename T>
    T &Add(std::string id) {
        const auto model = std::make_shared<T>();
        model->theId = std::move(id);
        models.push_back(model);
        return *model;
    }
    // The list holds plain pointers, which are valid only while the manager or another owner keeps
    // the models.
    Events AllEvents() const override {
        Events events;
        for (const auto &model : models)
            events.push_back(model.get());
        return events;
    }

    std::vector<std::shared_ptr<Norvex::IEventModel>> models;
};

}
