#pragma once

#include "CommonSdk/Collections/RecordParts.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// What the administration service wraps its documents in, and what these are made of.
namespace Kelvane::TavroSdk {

using CommonSdk::OrderedMap;
using CommonSdk::Shared;
using OptionalText = std::optional<std::string>;
// A clone of a resource has the same list as its source, not one with the same texts.
using TextList = Shared<std::vector<std::string>>;

// For loops over a part that may be none.
template <typename T>
const T &OrEmpty(const Shared<T> &part) {
    static const T empty{};
    return part ? *part : empty;
}

template <typename T>
struct DataWrapper {
    Shared<T> Data;

    DataWrapper() = default;
    // Of the payload or a std::shared_ptr to it.
    template <std::convertible_to<Shared<T>> Payload>
    DataWrapper(Payload data) : Data(std::move(data)) {}

    static void Describe(TypeDescription<DataWrapper> type) { type.template Field<&DataWrapper::Data>("data"); }
};

// The body of everything that is written.
template <typename T>
struct RequestBody : DataWrapper<T> {
    using DataWrapper<T>::DataWrapper;

    static void Describe(TypeDescription<RequestBody> type) { type.template Base<DataWrapper<T>>(); }
};

template <typename T>
struct Response : DataWrapper<T> {
    OptionalText Id;
    // The resource's link in the service.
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

    // Of all resources that the query finds, not only of this page.
    int32_t Total = 0;

    static void Describe(TypeDescription<Responses> type) {
        type.template Field<&Responses::Total>("total");
        type.template Base<DataWrapper<std::vector<Response<T>>>>();
    }
};

}
