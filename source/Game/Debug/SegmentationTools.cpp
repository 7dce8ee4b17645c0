/*
 * Builds a debug page with one row for each segmentation variable: its actual value beside the
 * value the game uses, which a tester can override. AddSegmentationWidget makes a row from a
 * pointer to a member of the manager, and a SegmentUnit turns the stored value into what is shown
 * and back. The fields read and write the manager directly, so the page keeps no copy of the
 * values. Edits refresh the parts of their row by name, while the buttons that change many rows
 * rebuild the page.
 */
#include "Game/Player/Records/PurchaseStats.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Segments = StateSegmentationManager;
using Norvex::DesktopStyle;
using Norvex::TimeFormat;
using SegmentsForm = DebugFormOf<Segments>;

// Converts a value to what the tester sees and types, and back.
template <typename T, typename Shown>
struct SegmentUnit {
    // Plain function pointers suffice because the units capture nothing, which also lets them be
    // constexpr. With daysAgo, a time two days before now is shown as 2.
    Shown (*convert)(T value);
    // Has to undo convert, as a typed value goes through here before it is stored: typing 2 with
    // daysAgo gives a time about two days before now.
    T (*convertBack)(Shown shown);
};

// A time as days before now.
static constexpr SegmentUnit<int64_t, float> daysAgo{
    [](int64_t time) { return float(TimeFormat::NowCached() - time) / TimeFormat::DayInSeconds; },
    [](float days) { return int64_t(float(TimeFormat::NowCached()) - TimeFormat::DayInSeconds * days); }};
// The variable stores a number, but showing it as an enum makes AddSegmentField offer a choice in
// place of a number field.
static constexpr SegmentUnit<int32_t, PayerType> payerKind{[](int32_t type) { return PayerType(type); },
                                                           [](PayerType type) { return int32_t(type); }};
// The default unit, for variables that are shown just as they are stored.
template <typename T>
static constexpr SegmentUnit<T, T> asItIs{[](T value) { return value; }, [](T value) { return value; }};

// A field without a writer can only be read.
template <typename Value, typename Read, typename... Write>
static void AddSegmentField(const SegmentsForm &row, const DebugRowOptions &options, Read read, Write... write) {
    // Decided at compile time, so only the matching call is instantiated for a type. The pack of
    // writers expands to nothing for a field that can only be read, and the options then follow
    // the reader directly.
    if constexpr (std::is_enum_v<Value>)
        row.Choice("", read, write..., options);
    else
        row.Number("", read, write..., options);
}

// Gives all labels the same width, so that the fields stand below each other.
static void AlignLabel(const DebugRow &label) {
    constexpr float width = 180;
    // An existing LayoutElement is reused, so a label does not get a second one.
    label.Object()->GetOrAddComponent<LayoutElement>()->SetLength(RectTransform::Axis::Horizontal, {width, width, 0});
}

// Adds a row with the actual value, and with the override that the game takes in its place. A row with an override is
// marked.
template <typename T, typename Shown = T>
static void AddSegmentationWidget(const SegmentsForm &page, SegmentedVar<T> Segments::*segment,
                                  std::string_view displayName = {}, const SegmentUnit<T, Shown> &unit = asItIs<T>) {
    // Needed only while the row is built, for the id and for whether the actual value can be set.
    // The callbacks get or look up the manager again when they run, and do not hold this pointer.
    const Segments *const manager = page.Get();
    if (!manager)
        return;
    const std::string id = (manager->*segment).Id;
    // Runs after this function has returned, so it captures just the member pointer and allows for
    // a missing manager, which gives the normal text colour.
    const auto color = [segment] {
        const auto *const now = FindFeature<Segments>();
        return DesktopStyle::ColorNamed(now && (now->*segment).DebugEnabled ? "warning" : "text");
    };
    // An edit in either field can change the other field and the colour of the label, so both
    // fields refresh all three names. They come from the variable's id and not from the display
    // name, so ids must differ between rows.
    const DebugRowOptions actual{.name = id + "-actual", .refreshes = {id, id + "-actual", id + "-label"}};
    DebugRowOptions override = actual;
    override.name = id;
    override.color = color;
    const auto row = page.Row();
    AlignLabel(row.Text(std::string(displayName.empty() ? id : displayName), {.name = id + "-label", .color = color}));
    // Captures by copy, so the unit that came in by reference is still there when the field is
    // read later.
    const auto readActual = [=](const Segments &now) { return unit.convert((now.*segment).ActualValue()); };
    // Whether the actual value can be set is known only at run time. If it can, a new actual value
    // also resets the debug value of the variable. If it can't, a number is shown without a
    // writer, and an enum gets no field for its actual value.
    if ((manager->*segment).CanSetActualValue())
        AddSegmentField<Shown>(row, actual, readActual, [=](Segments &now, Shown value) {
            (now.*segment).SetActualValue(unit.convertBack(value));
            (now.*segment).ResetDebugValue(true);
        });
    else if constexpr (!std::is_enum_v<Shown>)
        AddSegmentField<Shown>(row, actual, readActual);
    // Reads Value and not ActualValue, so it shows what the game takes at the moment. An edit
    // turns the override on before it sets and pushes the value, and the refreshed label then
    // takes the warning colour.
    AddSegmentField<Shown>(
        row, override, [=](const Segments &now) { return unit.convert((now.*segment).Value()); },
        [=](Segments &now, Shown value) {
            (now.*segment).DebugEnabled = true;
            (now.*segment).SetDebugValueAndPushToState(unit.convertBack(value));
        });
}

// The caption is plain text, made once while the page is built, so the button that uses it must
// rebuild the page to change it.
static std::string StickyCaption(const Segments &segments) {
    return segments.StickyDebugValuesEnabled() ? "Sticky Overrides ON" : "Sticky Overrides OFF";
}

// Shows the values that decide the player's segments, and lets testers override them.
MENU_TOOL(StateSegmentationWidget, "Segmentation") {
    const auto segments = page.First<Segments>("There are no segments.");
    if (!segments.Get())
        return;
    const auto buttons = segments.Flow();
    // The reset comes before the push, so that the variables are pushed without the overrides. The
    // rebuild then renews all rows at once.
    buttons.Button("Reset Overrides",
                   [](Segments &now) {
                       now.ResetDebugValues();
                       now.PushAllVariables();
                   },
                   {.then = AfterEdit::Rebuild});
    buttons.Button("Override All", &Segments::EnableAllDebug, {.then = AfterEdit::Rebuild});
    buttons.Button(StickyCaption(*segments.Get()),
                   [](Segments &now) { now.SetStickyDebugValuesEnabled(!now.StickyDebugValuesEnabled()); },
                   {.name = "sticky", .then = AfterEdit::Rebuild, .color = [] {
                        const auto *const now = FindFeature<Segments>();
                        return DesktopStyle::ColorNamed(now && now->StickyDebugValuesEnabled() ? "success" : "error");
                    }});
    buttons.Button("Push to GS", &Segments::PushAllVariables);

    // The rows are close together, so that all of them can be seen at once.
    const auto list = segments.AddChildBox("Segments");
    // Relies on the box having a VerticalLayoutGroup at its root, as the result is used without a
    // check.
    list.Root()->GetComponent<VerticalLayoutGroup>()->SetSpacing(1);
    // The empty title takes the width of the labels, so that the other two titles stand above the
    // fields.
    const auto header = list.Row();
    AlignLabel(header.Title(""));
    header.Title("actualValue");
    header.Title("overrideValue");
    // The unit makes this row show and take days, though the variable holds a time. The display
    // name says so, while the names used for refreshing still come from the id.
    AddSegmentationWidget(list, &Segments::InstallDate, "daysSinceInstall", daysAgo);
    AddSegmentationWidget(list, &Segments::AverageD7WinCount);
    AddSegmentationWidget(list, &Segments::AverageSRCWinStreak);
    AddSegmentationWidget(list, &Segments::RoundsToday);
    AddSegmentationWidget(list, &Segments::ActiveDaysD7);
    AddSegmentationWidget(list, &Segments::ActiveDaysD7Delta);
    AddSegmentationWidget(list, &Segments::ReactivatedUser);
    AddSegmentationWidget(list, &Segments::DaysSinceReactivation);
    AddSegmentationWidget(list, &Segments::LapsedDaysAtReactivation);
    AddSegmentationWidget(list, &Segments::LastPurchaseAt, "daysSincePurchase", daysAgo);
    AddSegmentationWidget(list, &Segments::AverageCentSpent, "avgCentSpentT10");
    AddSegmentationWidget(list, &Segments::AverageCentSpentNoPiggy, "avgCentSpentT10NoPiggy");
    AddSegmentationWidget(list, &Segments::TotalCentsSpentD30);
    AddSegmentationWidget(list, &Segments::TotalCentsSpentLastD30);
    // The empty display name leaves the id as the label; it is given only to reach the unit after
    // it.
    AddSegmentationWidget(list, &Segments::PayerType, {}, payerKind);
    AddSegmentationWidget(list, &Segments::LTV);
    AddSegmentationWidget(list, &Segments::LTVCents);
    AddSegmentationWidget(list, &Segments::LTVCoins);
    AddSegmentationWidget(list, &Segments::TotalCoinsSpentD7);
    AddSegmentationWidget(list, &Segments::AverageCoinBalanceD7);
    AddSegmentationWidget(list, &Segments::CoinBalanceToday);
    AddSegmentationWidget(list, &Segments::InterstitialAdsViewsToday);
    AddSegmentationWidget(list, &Segments::RewardedAdsViewsToday);
    AddSegmentationWidget(list, &Segments::TotalAdsViewsToday);
    AddSegmentationWidget(list, &Segments::AverageD7AdsViews);
    AddSegmentationWidget(list, &Segments::AverageD7InterstitialAdsViews);
    AddSegmentationWidget(list, &Segments::AverageD7RewardedAdsViews);
    AddSegmentationWidget(list, &Segments::AverageD7TotalAdsViews);
}

}
