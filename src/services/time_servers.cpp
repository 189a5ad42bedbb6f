/*
 * Three sources of the time behind one interface: the device, the game's backend and a public web
 * service. A source that has no usable answer returns Date(), which makes TimeUtils go on to the
 * next. Both network sources stop waiting for their answer after longestWait.
 */
#include "services/time_servers.h"

#include "engine/json.h"
#include "engine/log.h"
#include "engine/net/http.h"
#include "platform/platform.h"
#include "services/crash_report_context.h"
#include "services/network_manager.h"
#include "services/online_services_manager.h"

namespace {

constexpr float longestWait = 4; // seconds

// "2025-03-05T14:00:00.1234567Z" or the game's own form.
Date DateIn(const Json& answer, const std::string& field) {
    auto text = answer.value(field, "");
    // Date() stands for text that couldn't be read. The second attempt keeps the first 19
    // characters, "2025-03-05T14:00:00", which cuts off the fraction and the Z.
    if (auto date = ParseDate(text); date != Date()) return date;
    return ParseDate(text.substr(0, 19), "yyyy-MM-ddTHH:mm:ss");
}

void Report(const std::string& problem) {
    Log::Warning(problem);
    CrashReportContext::LogException(problem);
}

} // namespace

Task<Date> LocalUTCNow::GetUtcTimeAsync() {
    co_await NextFrame();
    co_return Calendar::UtcNow();
}

Task<Date> ServicesTimeServer::GetUtcTimeAsync() {
    // Outside the try block, so an error here goes up to TimeUtils, which logs it and asks the
    // next source.
    co_await Platform::Get().onlineServices->Initialize(OnlineServicesManager::Environment);
    try {
        Json none = Json::object();
        auto answer = co_await WithTimeout(Platform::Get().backend->Call(Endpoint, none), longestWait);
        if (answer) co_return DateIn(*answer, "dateTime");
        Report("The server didn't tell the time soon enough.");
    } catch (const ServiceError& error) {
        // Being offline is logged as a warning but kept out of the crash reports.
        if (error.Failure() == ServiceFailure::NoConnection)
            Log::Warning("There is no connection to ask for the time.");
        else Report(std::string("The server didn't tell the time: ") + error.what());
    }
    co_return Date();
}

Task<Date> PublicTimeServer::GetUtcTimeAsync() {
    Http::Request request{service.address};
    auto answer = co_await WithTimeout(Http::Send(request), longestWait);
    auto connected = NetworkManager::HasInternetConnection() ? " HasInternet True" : " HasInternet False";
    if (!answer) {
        Report("GetUtcTimeFromUrl Timed Out Url: " + service.address + connected);
        co_return Date();
    }
    Date date;
    if (answer->result == Http::Result::Success)
        if (auto json = Json::parse(answer->body, nullptr, false); json.is_object()) date = DateIn(json, service.field);
    if (date == Date())
        Report("GetUtcTimeFromUrl " + std::string(NameOf(answer->result)) + " Url: " + service.address + connected);
    co_return date;
}
