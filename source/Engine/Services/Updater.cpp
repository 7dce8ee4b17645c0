/*
 * Registers itself with the AsyncService, which must exist by then, and passes the frame's time
 * step to its subscribers.
 */
#include "Engine/Services/Updater.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

Updater::Updater() { Services::Async()->AddUpdateReceiver(*this); }

void Updater::OnUpdate() { onUpdate.Raise(FrameTime::Delta()); }

}
