#pragma once

#include "Game/Player/Records/Inbox.h"
#include "Game/Player/Records/InboxV3Data.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

// The designers' order of the messages. Of several strategies the last one decides; the others only sort messages that
// it takes as equal.
template <typename Record>
class InboxSortingStrategy : public DataAsset {
public:
    // Negative if a comes before b.
    virtual int32_t Sort(const Record &a, const Record &b) const = 0;
    static void Describe(TypeDescription<InboxSortingStrategy> type) { type.template Base<DataAsset>(); }
};
using AbstractInboxSortingStrategy = InboxSortingStrategy<Message>;
using AbstractInboxV3SortingStrategy = InboxSortingStrategy<MessageV3Data>;

template <typename Record>
void SortMessages(std::vector<Record> &messages, const std::vector<Ref<InboxSortingStrategy<Record>>> &strategies) {
    for (const auto &strategy : strategies)
        std::ranges::stable_sort(messages, [&](const Record &a, const Record &b) { return strategy->Sort(a, b) < 0; });
}

// The newest first.
class TimeInboxSortingStrategy final : public AbstractInboxSortingStrategy {
public:
    int32_t Sort(const Message &a, const Message &b) const override;
    static void Describe(TypeDescription<TimeInboxSortingStrategy> type);
};
class TypeInboxSortingStrategy final : public AbstractInboxSortingStrategy {
public:
    int32_t Sort(const Message &a, const Message &b) const override;
    static void Describe(TypeDescription<TypeInboxSortingStrategy> type);
};

// The oldest first.
class TimeInboxV3SortingStrategy final : public AbstractInboxV3SortingStrategy {
public:
    int32_t Sort(const MessageV3Data &a, const MessageV3Data &b) const override;
    static void Describe(TypeDescription<TimeInboxV3SortingStrategy> type);
};

}
