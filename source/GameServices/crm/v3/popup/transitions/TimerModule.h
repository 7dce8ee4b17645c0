#pragma once

#include "Foundation/Time.h"
#include "Hostside/Scene/Component.h"

namespace gs::crm::v3::popup::containers {
class PopupTimer;
}

namespace gs::crm::v3::popup::transitions {

// Has the label beside it count down by the servers' time, and stop at zero.
class TimerModule final : public Component {
public:
    static void Describe(TypeDescription<TimerModule> type);

    void SetValues(const containers::PopupTimer &timer);
    // As a clock shows it, so hours begin anew after 24, and days count from 1.
    std::string TimeRemaining() const;

private:
    void OnFixedStep() override;
    TimeSpan Left() const;
    void ShowTime();

    std::string _format;
    DateTime _end;
    int64_t _shownSeconds = 0;
};

}

namespace gs::crm::v3::popup::ui {

class Helper {
public:
    // In UTC, cut to 100 ns.
    static DateTime UnixTimestampToDateTime(double unixTime);
    static double DateTimeToUnixTimestamp(const DateTime &dateTime, bool toUniversal);
};

}
