/*
 * Turns two signals from the device into a log line and a popup. Memory warnings are held as text
 * until Initialize has run, and are then logged directly, subject to a cool-down. For storage, one
 * flag marks the shortage as announced and another records a change of screen since then; together
 * they decide whether closing the message brings it back.
 */
#include "Game/Launch/ResourceWarnings.h"

#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"
#include "Hostside/Device/SystemMemory.h"

namespace Tarrowby {

using Norvex::Services;

void LowMemoryEventHandler::OnEnabled() {
    // Subscribes here and not in Initialize, so that a warning that comes before Initialize is
    // caught as well.
    SystemMemory::Current().OnLowMemory.Add(Delegate(this, &LowMemoryEventHandler::OnLowMemory));
}

void LowMemoryEventHandler::Initialize() {
    isInitialized = true;
    // This does not set lastLog, so the first warning after Initialize is logged even if it
    // follows at once.
    if (!initialWarning.empty())
        Services::GetLogger<LowMemoryEventHandler>().Info(initialWarning);
}

std::string LowMemoryEventHandler::GenerateLog() {
    // Converts to float before dividing, which keeps the fraction: 2900 megabytes give 2.83 and
    // are logged as 2.8GB.
    return Format("Low memory warning: {0:F1}GB", float(SystemMemory::SizeInMegabytes()) / 1024);
}

void LowMemoryEventHandler::OnLowMemory() {
    if (!isInitialized) {
        // Each early warning overwrites the one before, so at most one is logged later.
        initialWarning = GenerateLog();
        return;
    }
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    // With a coolDown of 180, a warning logged at second 1000 silences those up to and including
    // 1180; one at 1181 is logged. Silenced warnings do not extend the wait.
    if (now - lastLog <= coolDown)
        return;
    lastLog = now;
    // The text is built only if the logger gives a log for this level.
    if (Norvex::ILogProvider *log = Services::GetLogger<LowMemoryEventHandler>().Info())
        log->Log(GenerateLog());
}

void LowMemoryEventHandler::Describe(TypeDescription<LowMemoryEventHandler> type) {
    type.Base<AbstractBootableObject>().Fields<&LowMemoryEventHandler::coolDown>();
}
DESCRIBED_TYPE(LowMemoryEventHandler, "Tarrowby.LowMemoryEventHandler")

void LowStorageEventHandler::Initialize() {
    AddOnce(Services::Client()->OnStorageLow, {this, &LowStorageEventHandler::OnStorageLow});
    AddOnce(Services::Client()->OnStorageAvailable, {this, &LowStorageEventHandler::OnStorageAvailable});
    Services::Event()->AddEventHandler<Norvex::RootCanvasViewChangedEvent>(
        Action(this, [this] { hasScreenChanged = true; }));
}

void LowStorageEventHandler::OnStorageLow() {
    // Tests and sets the flag in one step: repeated signals do nothing until OnStorageAvailable
    // clears it.
    if (std::exchange(lowStoragePopupShown, true))
        return;
    // The popup translates these keys.
    const auto message = std::make_shared<BasicMessagePopupConfig>();
    message->title = "out_of_storage_title";
    message->mainText = "out_of_storage_ios8";
    message->affirmativeText = "ok";
    message->hasCloseButton = true;
    // Waiting for the end of the frame lets OnMessageGone also see a change of screen that comes
    // just after the closing.
    message->closeActions.emplace_back(
        this, [this] { Services::Async()->AtEndOfFrame(Delegate(this, &LowStorageEventHandler::OnMessageGone)); });
    hasScreenChanged = false;
    Services::Popup()->SetNextPopup(message);
}

// Shows the message again if a change of screen has closed it unread, as when the title screen ends.
void LowStorageEventHandler::OnMessageGone() {
    // If the screen has not changed, the flag stays set and the shortage stays quiet. If storage
    // became available meanwhile, the flag is already false and nothing is shown. Otherwise it is
    // cleared first, or OnStorageLow would return at once.
    if (hasScreenChanged && std::exchange(lowStoragePopupShown, false))
        OnStorageLow();
}

void LowStorageEventHandler::Describe(TypeDescription<LowStorageEventHandler> type) {
    type.Base<AbstractBootableObject>();
}
DESCRIBED_TYPE(LowStorageEventHandler, "Tarrowby.LowStorageEventHandler")

}
