#pragma once

#include "CommonSdk/Data/SettingSlip.h"
#include "Foundation/Describe.h"
#include "Foundation/FieldType.h"

#include <concepts>
#include <memory>

namespace Tarrowby {

// Marks a class with what it reads of its event's settings: a model, a base of models, or a component.
//
//     type.Base<BaseQuestModel>().Mark(EventSettings().Has<int32_t>("maxWins", "minWins").Has<List>("tasks"));
//     type.Base<AbstractGemModel>().Mark(EventSettings().Reads<StampCardEventGemCustomData>());
//
// It names all that the class asks for, also what no event sets today: every other setting is told as a slip. Whoever
// reads an event's settings from outside, such as its popup, leaves the mark to the model.
class EventSettings {
public:
    using SettingSlip = Kelvane::CommonSdk::SettingSlip;

    // Read by ConfigData<T>, or straight from ConfigTree().
    template <typename T>
    EventSettings &Has(std::convertible_to<std::string_view> auto... keys) {
        (Add(keys, typeid(T)), ...);
        return *this;
    }
    // A dictionary with these settings, or a list with them in each item, also within lists. Each class names what it
    // reads of them. What is wrong there is only told: without the item, the prizes behind it would move up.
    //
    //     .Has<List>("tasks", EventSettings().Has<int32_t>("goal").Has<List>("rewards"))
    //
    // "*" stands for each key that isn't named before it, where designers make them up.
    //
    //     .Has<Dictionary>("rewardTracks", EventSettings().Has<Dictionary>("*", EventSettings().Has<List>("tiers")))
    template <typename T>
    EventSettings &Has(std::string_view key, EventSettings inside) {
        Add(key, typeid(T));
        settings.back().inside = std::make_shared<const EventSettings>(std::move(inside));
        return *this;
    }
    // Everything that the record has, as GetGemEventData reads it. One that describes no fields asks for its keys by
    // itself: then Has names them, too.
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
        // By the conversion of the read itself.
        bool (*fits)(const Value &value);
        // Of a dictionary or a list's items, where it is known.
        std::shared_ptr<const EventSettings> inside;
    };

    struct Record {
        // None for one that describes no fields.
        const FieldType &(*type)() = nullptr;
        std::vector<SettingSlip> (*read)(const Dictionary &settings) = nullptr;
        // Throws where it can't do without something.
        void (*make)(const Dictionary &settings) = nullptr;
    };

    void Add(std::string_view key, const std::type_info &type);

    std::vector<Setting> settings;
    std::vector<Record> records;
};

// What all standardized events read.
EventSettings StandardizedSettings();
// What a reward is read from, by itself or in a table of payouts.
EventSettings RewardSettings();
EventSettings PayoutTableSettings();
// What coordinators read, each of them a part.
EventSettings ProgressCoordinatorSettings();

}
