#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class ITimeLeftProvider {
public:
    virtual ~ITimeLeftProvider() = default;
    // In milliseconds.
    virtual int64_t TimeLeft() const = 0;
    virtual int64_t TimeLeftInSec() const { return TimeLeft() / 1000; }
};

class EventTimeLeftProvider final : public ITimeLeftProvider {
public:
    explicit EventTimeLeftProvider(Norvex::IEventModel *eventModel) : eventModel(eventModel) {}
    int64_t TimeLeft() const override { return eventModel ? eventModel->TimeLeft() : 0; }

private:
    Ref<Norvex::IEventModel> eventModel;
};

// A countdown for the TimeLeftProvider in its data. While it is bound, it is updated every second.
class TimeLeftView : public Norvex::AbstractBindableComponent {
public:
    struct ViewData {
        std::shared_ptr<const ITimeLeftProvider> TimeLeftProvider;
        // If 0, there is no warning.
        int64_t TimeLeftToShowWarningInSeconds = 0;
    };

    void Bind() override;
    void Unbind() override;
    // Standardized texts are "1d 2h" in place of "26:00:00".
    void UpdateViewData(ViewData newViewData, bool standardizedHumanReadable);
    void UpdateUI();

    static void Describe(TypeDescription<TimeLeftView> type);

protected:
    virtual void OnSecond() { UpdateUI(); }
    virtual void CheckExpiration();

    std::string TextUiString() const;
    std::string StandardizedHumanReadable() const;

private:
    void UpdateTextUi();
    void UpdateExpiration(bool warn);

    Ref<Label> textUi;
    Ref<Image> backgroundImage;
    Ref<Sprite> normalBackground;
    Ref<Sprite> warningBackground;
    // Text keys. Either may be empty. The first text has a placeholder for the time.
    std::string textKey;
    std::string eventEndedTextKey;

    bool useStandardizedHumanReadable = false;
    ViewData viewData;
};

}
