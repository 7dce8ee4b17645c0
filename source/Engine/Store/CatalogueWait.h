#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// Calls back as soon as the store's catalogue is loaded, or at once if it is. At the start a payment may arrive before
// the catalogue, which is needed to report and count what was sold.
void WhenCatalogueIsLoaded(const Action &callback);

}
