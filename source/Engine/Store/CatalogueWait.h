#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// Calls back at once, or as soon as the store's catalogue has loaded. At the start a payment may come before it, and by
// the catalogue others tell what was sold, and count it.
void WhenCatalogueIsLoaded(const Action &callback);

}
