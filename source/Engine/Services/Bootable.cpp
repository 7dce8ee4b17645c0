/*
 * Carries out what bootable assets do at the start: one kind registers for configuration changes
 * on the bus, the other passes its fields to the screen, the input and the frame timing.
 */
#include "Engine/Services/Bootable.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {

void AbstractBootableObject::Describe(TypeDescription<AbstractBootableObject> type) {
    type.Base<DataAsset>().Interface<IInitializable>();
}
DESCRIBED_TYPE(AbstractBootableObject, "Norvex.AbstractBootableObject")

void ConfigBootableObject::Initialize() {
    // A call through the pointer to this pure virtual method reaches the subclass's override.
    Services::Event()->AddEventHandler<ConfigChangeEvent>(this, &ConfigBootableObject::OnConfigChange);
}

void ConfigBootableObject::Describe(TypeDescription<ConfigBootableObject> type) { type.Base<AbstractBootableObject>(); }
DESCRIBED_TYPE(ConfigBootableObject, "Norvex.ConfigBootableObject")

void RuntimeSettings::Initialize() {
    // These setters are static and act on the whole app, so of several such assets the last one
    // initialized counts.
    Screen::SetFullScreen(fullScreen);
    Input::SetMultiTouchEnabled(multiTouchEnabled);
    FrameTime::SetTargetFrameRate(targetFrameRate);
}

void RuntimeSettings::Describe(TypeDescription<RuntimeSettings> type) {
    using Self = RuntimeSettings;
    type.Base<AbstractBootableObject>().Fields<&Self::targetFrameRate, &Self::fullScreen, &Self::multiTouchEnabled>();
}
DESCRIBED_TYPE(RuntimeSettings, "Norvex.RuntimeSettings")

}
