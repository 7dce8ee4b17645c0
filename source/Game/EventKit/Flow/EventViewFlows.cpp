/*
 * Registers BasicViewUIFlow as a DataAsset; its list of view events is handled inline in the
 * header.
 */
#include "Game/EventKit/Flow/EventViewFlows.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BasicViewUIFlow::Describe(TypeDescription<BasicViewUIFlow> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(BasicViewUIFlow, "Tarrowby.BasicViewUIFlow")

}
