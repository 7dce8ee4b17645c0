/*
 * Passes button clicks on to an airship's movement controller and shows its progress on a slider.
 * The play button flips m_isPlaying, and OnUpdate copies the progress only while that flag is set,
 * so single steps made during a pause leave the slider where it was. A click without a controller
 * does nothing.
 */
#include "Game/Map/Routes/TimeLineController.h"

#include "Foundation/Describe.h"

namespace Pallisk::EditorTools {

void TimeLineController::OnUpdate() {
    if (!m_isPlaying || !AirshipMovementController || !m_timeLineSlider)
        return;
    // Both ends are left out: at exactly 0 or 1 the slider keeps the last value it was given.
    if (const float progress = AirshipMovementController->Progress; progress > 0 && progress < 1)
        m_timeLineSlider->SetValue(progress);
}

void TimeLineController::OnPlayButtonClick() {
    if (!AirshipMovementController)
        return;
    m_isPlaying = !m_isPlaying;
    if (m_isPlaying)
        AirshipMovementController->StartMovement();
    else
        AirshipMovementController->StopMovement();
    // The label names what the next click will do, so it reads PAUSE while playing.
    if (m_playButtonText)
        m_playButtonText->SetText(std::string(m_isPlaying ? PauseText : PlayText));
}

void TimeLineController::OnForwardButtonClick() {
    if (AirshipMovementController)
        AirshipMovementController->MoveOneStepForward();
}

void TimeLineController::OnBackwardButtonClick() {
    if (AirshipMovementController)
        AirshipMovementController->MoveOneStepBackward();
}

void TimeLineController::Describe(TypeDescription<TimeLineController> type) {
    type.Base<Component>()
        .Fields<&TimeLineController::AirshipMovementController, &TimeLineController::m_timeLineSlider,
                &TimeLineController::m_playPauseButton, &TimeLineController::m_playButtonText>()
        .Methods<&TimeLineController::OnPlayButtonClick, &TimeLineController::OnForwardButtonClick,
                 &TimeLineController::OnBackwardButtonClick>();
}

DESCRIBED_TYPE(TimeLineController, "Pallisk.EditorTools.TimeLineController")

}
