/*
 * Gives the two configurations that need no backend their type descriptions, which list no
 * members, and a dotted name each.
 */
#include "GameServices/configuration/HardcodedConfiguration.h"

#include "Foundation/Describe.h"

namespace gs::configuration {

void NullConfiguration::Describe(TypeDescription<NullConfiguration>) {}
DESCRIBED_TYPE(NullConfiguration, "gs.configuration.NullConfiguration")

void HardcodedConfiguration::Describe(TypeDescription<HardcodedConfiguration>) {}
DESCRIBED_TYPE(HardcodedConfiguration, "gs.configuration.HardcodedConfiguration")

}
