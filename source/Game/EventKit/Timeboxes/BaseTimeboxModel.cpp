/*
 * Ties an event to its timebox: it sets the event up, follows later updates of that timebox and
 * reads numbers from its data. Subclasses hook into the setup and the updates by overriding the
 * virtual steps.
 */
#include "Game/EventKit/Timeboxes/BaseTimeboxModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using Norvex::Services;

BaseTimeboxModel::~BaseTimeboxModel() = default;

void BaseTimeboxModel::Initialize(const Timebox &timebox) {
    AbstractTimeboxModel::Initialize(timebox);
    InitializeComponents();
    InitializeServices();
    // Last, so that no update reaches the event before its components and services are set up.
    AddEventListeners();
}

void BaseTimeboxModel::AddEventListeners() {
    Services::Event()->AddEventHandler<Norvex::TimeboxEventUpdatedEvent>(this,
                                                                         &BaseTimeboxModel::OnTimeboxEventUpdated);
}

void BaseTimeboxModel::OnTimeboxEventUpdated(Norvex::TimeboxEventUpdatedEvent &event) {
    // The handler isn't bound to one timebox, so the Ids must match.
    if (event.Model && event.Model->Id() == Id())
        Follow(event.Model);
}

int32_t BaseTimeboxModel::Number(std::string_view key, int32_t defaultValue) const {
    return Lenient<int32_t>(ConfigTree(), key).value_or(defaultValue);
}

void BaseTimeboxModel::Describe(TypeDescription<BaseTimeboxModel> type) {
    type.Base<AbstractTimeboxModel>().Abstract();
}

}
