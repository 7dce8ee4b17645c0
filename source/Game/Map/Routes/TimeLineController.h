#pragma once

#include "Game/Map/Routes/RouteFollowers.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Text/Label.h"

namespace Pallisk::EditorTools {

// Play, pause and single steps for the flight of an airship, and a slider that shows how far it is.
class TimeLineController final : public Component {
public:
    static constexpr std::string_view PlayText = "PLAY", PauseText = "PAUSE";

    Ref<EditorTools::AirshipMovementController> AirshipMovementController;

    void OnPlayButtonClick();
    void OnForwardButtonClick();
    void OnBackwardButtonClick();

    static void Describe(TypeDescription<TimeLineController> type);

private:
    void OnUpdate() override;

    Ref<Slider> m_timeLineSlider;
    Ref<Button> m_playPauseButton;
    Ref<Label> m_playButtonText;
    bool m_isPlaying = false;
};

}
