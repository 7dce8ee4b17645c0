#pragma once

#include "CommonSdk/Data/SettingSlip.h"
#include "Foundation/Describe.h"
#include "Foundation/FieldType.h"

#include <concepts>
#include <memory>

namespace Tarrowby {

// Marks a model, a base of models or a component with the settings that it reads from its event.
//
//     type.Base<BaseQuestModel>().Mark(EventSettings().Has<int32_t>("maxWins", "minWins").Has<List>("tasks"));
//     type.Base<AbstractGemModel>().Mark(EventSettings().Reads<StampCardEventGemCustomData>());
//
// Settings that no mark names are reported as slips, so a mark also names those that no event sets today. Popups and
// other classes have no mark: the model's mark names the settings that they read, too.
class EventSettings {
public:
    using SettingSlip = Kelvane::CommonSdk::SettingSlip;

    // Lists settings of type T that the model or component reads, by ConfigData<T> or straight from ConfigTree().
    // Settings that no class lists are reported as slips.
    template <typename T>
    EventSettings &Has(std::convertible_to<std::string_view> auto... keys) {
        (Add(keys, typeid(T)), ...);
        return *this;
    }
    // Names a dictionary, or a (nested) list of dictionaries, and the settings inside it. A faulty item is reported,
    // but stays in its list: without it, the later ones would move up.
    //
    //     .Has<List>("tasks", EventSettings().Has<int32_t>("goal").Has<List>("rewards"))
    //
    // "*" stands for each key that isn't named before it, where designers make up the keys.
    //
    //     .Has<Dictionary>("rewardTracks", EventSettings().Has<Dictionary>("*", EventSettings().Has<List>("tiers")))
    template <typename T>
    EventSettings &Has(std::string_view key, EventSettings inside) {
        Add(key, typeid(T));
        settings.back().inside = std::make_shared<const EventSettings>(std::move(inside));
        return *this;
    }
    // Names all fields of the record T, which GetGemEventData reads. If T describes no fields, but reads its keys in
    // code, name these with Has, too.
    template <typename T>
    EventSettings &Reads() {
        Record &record = records.emplace_back();
        record.make = [](const Dictionary &settings) {
            if constexpr (std::constructible_from<T, const Dictionary &>)
                static_cast<void>(T(settings));
            else if constexpr (requires(T read) { read.ReadRest(settings); })
                T().ReadRest(settings);
        };
        if constexpr (Foundation::Detail::DescribesItself<T>) {
            record.type = &FieldType::Of<T>;
            record.read = [](const Dictionary &settings) {
                T read{};
                return Kelvane::CommonSdk::FindSlips(FieldType::Of<T>(), &read, settings);
            };
        }
        return *this;
    }

private:
    friend class EventModel;

    struct Setting {
        std::string key;
        std::string_view expected;
        // Whether the value converts to the setting's type, in the same way as when the game reads it.
        bool (*fits)(const Value &value);
        // The settings within a dictionary or a list's items, if known.
        std::shared_ptr<const EventSettings> inside;
    };

    struct Record {
        // Null for a record that describes no fields.
        const FieldType &(*type)() = nullptr;
        std::vector<SettingSlip> (*read)(const Dictionary &settings) = nullptr;
        // Creates the record, and throws if a required setting is missing.
        void (*make)(const Dictionary &settings) = nullptr;
    };

    void Add(std::string_view key, const std::type_info &type);

    std::vector<Setting> settings;
    std::vector<Record> records;
};

// The settings that all standardized events read.
EventSettings StandardizedSettings();
// For settings that contain rewards or payout tables, such as .Has<List>("rewards", RewardSettings()).
EventSettings RewardSettings();
EventSettings PayoutTableSettings();
// All settings that may be in a "progressCoordinatorConfig".
EventSettings ProgressCoordinatorSettings();

}
