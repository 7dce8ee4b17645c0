#include "GameServices/di/Service.h"

namespace gs::di {

void Service::Dispose() {
    if (!IsAlive())
        return;
    EndLife();
    OnDispose();
}

}
