/*
 * Looks up the live-event service for actions and turns a failed operation into a status text.
 */
#include "Game/EventKit/Gem/GemAction.h"

#include "Game/EventKit/Gem/GemServiceWrapper.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

GemServiceWrapper &GemBase::GemServiceWrapper() { return *Norvex::ServiceRef<Tarrowby::GemServiceWrapper>(); }

void GemAction::HandleActionException(const std::exception_ptr &exception) {
    GemBase::HandleActionException(exception);
    // Set after the base handler has run, so this text replaces any status set there. A null
    // exception leaves only the prefix.
    SetStatus("Failure: " + (exception ? MessageOf(exception) : ""));
}

void GemBase::Describe(TypeDescription<GemBase> type) { type.Base<ServiceAction>(); }
void GemAction::Describe(TypeDescription<GemAction> type) { type.Base<GemBase>(); }
DESCRIBED_TYPE(GemBase, "Tarrowby.GemBase")
DESCRIBED_TYPE(GemAction, "Tarrowby.GemAction")

}
