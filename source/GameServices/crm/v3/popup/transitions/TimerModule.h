#pragma once

#include "Foundation/Time.h"
#include "Hostside/Scene/Component.h"

namespace gs::crm::v3::popup::containers {
class PopupTimer;
}

namespace gs::crm::v3::popup::transitions {

// Makes the label on the same object count down to zero, by the servers' time.
class TimerModule final : public Component {
public:
    static void Describe(TypeDescription<TimerModule> type);

    void SetValues(const containers::PopupTimer &timer);
    // The time left, in the format of a time of day: hours begin again after 24, and days count from 1.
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
    // Returns the time in UTC, truncated to 100 ns.
    static DateTime UnixTimestampToDateTime(double unixTime);
    static double DateTimeToUnixTimestamp(const DateTime &dateTime, bool toUniversal);
};

}
