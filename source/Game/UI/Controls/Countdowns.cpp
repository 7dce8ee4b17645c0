/*
 * Writes remaining times into labels in two ways. SimpleTimer is handed the time and also picks a
 * colour and text material by how little is left. DefaultTimeUpdater follows the second ticker
 * between Bind and Unbind, and on each tick asks a wired function, which answers through
 * UpdateTime.
 */
#include "Game/UI/Controls/Countdowns.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void SimpleTimer::UpdateTimerMs(int64_t timeLeftMs, int64_t timerDurationMs) {
    // At 0 or below the default look returns, even though no time is left.
    if (timeLeftMs > 0 && Norvex::ILowTimeProvider::IsOnLowTime(timeLeftMs, timerDurationMs))
        SetLowTimeVisuals();
    else
        SetDefaultTimeVisuals();
    textUi->SetText(Norvex::TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeftMs));
}

void SimpleTimer::ShowLook(const Color &color, const Ref<Material> &material) {
    if (baseBarImage)
        baseBarImage->SetColor(color);
    // Without a material the text keeps its present one, so a change back from the low-time look
    // needs defaultMaterial.
    if (material)
        textUi->SetSharedMaterial(material.Get());
}

void DefaultTimeUpdater::Bind() {
    Norvex::SecondTicker::Follow({this, &DefaultTimeUpdater::Timer});
    // Asks at once, so that the label needn't wait for the first tick.
    Timer();
}

void DefaultTimeUpdater::Unbind() { Norvex::SecondTicker::Leave({this, &DefaultTimeUpdater::Timer}); }

void DefaultTimeUpdater::UpdateTime(int64_t milliseconds) {
    timerText->SetText(Norvex::TimeFormat::MillisecondsToHumanReadable(milliseconds, Norvex::TimePrecision::Days));
}

void SimpleTimer::Describe(TypeDescription<SimpleTimer> type) {
    type.Base<Component>()
        .Fields<&SimpleTimer::textUi, &SimpleTimer::baseBarImage, &SimpleTimer::defaultMaterial,
                &SimpleTimer::materialOnLowTime>();
}
void DefaultTimeUpdater::Describe(TypeDescription<DefaultTimeUpdater> type) {
    type.Base<Norvex::AbstractBindableComponent>()
        .Fields<&DefaultTimeUpdater::timerText, &DefaultTimeUpdater::updateTime>();
}

DESCRIBED_TYPE(SimpleTimer, "Tarrowby.SimpleTimer")
DESCRIBED_TYPE(DefaultTimeUpdater, "Tarrowby.DefaultTimeUpdater")

}
