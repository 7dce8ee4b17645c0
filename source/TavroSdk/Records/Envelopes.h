#pragma once

#include "CommonSdk/Collections/RecordParts.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The envelopes of the documents that the administration service sends and gets, and common types of their members.
namespace Kelvane::TavroSdk {

using CommonSdk::OrderedMap;
using CommonSdk::Shared;
using OptionalText = std::optional<std::string>;
// Shared, as a clone of a resource has the same list as its source, not a copy.
using TextList = Shared<std::vector<std::string>>;

// Returns the object, or an empty one if the pointer is null, so that loops needn't check it.
template <typename T>
const T &OrEmpty(const Shared<T> &part) {
    static const T empty{};
    return part ? *part : empty;
}

template <typename T>
struct DataWrapper {
    Shared<T> Data;

    DataWrapper() = default;
    // Takes the payload or a std::shared_ptr to it.
    template <std::convertible_to<Shared<T>> Payload>
    DataWrapper(Payload data) : Data(std::move(data)) {}

    static void Describe(TypeDescription<DataWrapper> type) { type.template Field<&DataWrapper::Data>("data"); }
};

// The body of all requests that write something.
template <typename T>
struct RequestBody : DataWrapper<T> {
    using DataWrapper<T>::DataWrapper;

    static void Describe(TypeDescription<RequestBody> type) { type.template Base<DataWrapper<T>>(); }
};

template <typename T>
struct Response : DataWrapper<T> {
    OptionalText Id;
    // The resource's address in the service.
    OptionalText Href;

    Response() = default;
    Response(OptionalText id, Shared<T> data, OptionalText href)
        : DataWrapper<T>(std::move(data)), Id(std::move(id)), Href(std::move(href)) {}

    static void Describe(TypeDescription<Response> type) {
        type.template Field<&Response::Id>("id").template Field<&Response::Href>("href");
        type.template Base<DataWrapper<T>>();
    }
};

template <typename T>
struct Responses : DataWrapper<std::vector<Response<T>>> {
    using DataWrapper<std::vector<Response<T>>>::DataWrapper;

    // The number of all resources that the query finds, not only of those on this page.
    int32_t Total = 0;

    static void Describe(TypeDescription<Responses> type) {
        type.template Field<&Responses::Total>("total");
        type.template Base<DataWrapper<std::vector<Response<T>>>>();
    }
};

}
