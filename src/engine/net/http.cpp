/*
 * Runs web requests through libcurl's multi interface without holding up a frame. Send turns away
 * what Objection finds fault with, then makes one Transfer per hop, yields to the next frame until
 * IsDone, and has TakeAnswer translate curl's outcome. The transfers share the multi handle of
 * AllTransfers, so asking one of them moves the others along too. Redirects are walked here rather
 * than by curl, so that Origin can compare each target with the address before it.
 */
#include "engine/net/http.h"

#include <curl/curl.h>

namespace {

using Url = std::unique_ptr<CURLU, decltype(&curl_url_cleanup)>;

// Who is asked: requests and their headers never go to anyone else. Empty when the
// connection would not be safe.
std::string Origin(const std::string& address) {
    Url url(curl_url(), curl_url_cleanup);
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return {};
    std::string parts[3];
    for (int i = 0; auto part : {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT}) {
        char* text = nullptr;
        // The flag fills in a port that is not written: https with :443 and https without a port
        // give the same origin.
        curl_url_get(url.get(), part, &text, CURLU_DEFAULT_PORT);
        if (text) parts[i] = text;
        curl_free(text);
        i++;
    }
    auto& [scheme, host, port] = parts;
    bool isThisMachine = host == "localhost" || host == "127.0.0.1" || host == "[::1]";
    return scheme == "https" || (scheme == "http" && isThisMachine) ? scheme + "://" + host + ":" + port : "";
}

CURLM* AllTransfers() {
    static CURLM* all = [] {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        return curl_multi_init();
    }();
    return all;
}

// One exchange with a server. Its end releases everything, finished or not.
class Transfer {
public:
    explicit Transfer(const Http::Request& request) : sizeLimit(request.sizeLimit) {
        // curl keeps this list without copying it, so it may be freed only after the handle.
        for (auto& [name, value] : request.headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
        curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_SSL_VERIFYPEER, 1L);
        curl_easy_setopt(handle, CURLOPT_SSL_VERIFYHOST, 2L);
        if (request.address.starts_with("http:")) curl_easy_setopt(handle, CURLOPT_NOPROXY, "*"); // this very machine
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // giving up doesn't wait for a name server
        curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, errorText);
        curl_easy_setopt(handle, CURLOPT_PRIVATE, this);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Transfer::Receive);
        if (!request.form.empty()) curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, FormText(request.form).c_str());
        curl_multi_add_handle(AllTransfers(), handle);
    }
    // The shared handle lets go first, as curl wants an easy handle out of the multi handle before
    // its cleanup. A transfer still under way is broken off.
    ~Transfer() {
        curl_multi_remove_handle(AllTransfers(), handle);
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }
    // curl holds the addresses of this object and of errorText, so it must stay where it was made;
    // this rules out moving as well.
    Transfer(const Transfer&) = delete;

    // Other transfers may turn up among the messages, and curl hands out each message once. So an
    // outcome is stored with its own transfer, found through CURLINFO_PRIVATE; if it were dropped
    // here, that transfer's sender would go on waiting.
    bool IsDone() {
        int count = 0;
        curl_multi_perform(AllTransfers(), &count);
        while (auto* message = curl_multi_info_read(AllTransfers(), &count)) {
            Transfer* finished = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &finished);
            finished->outcome = message->data.result;
        }
        return outcome.has_value();
    }

    std::string RedirectAddress() const {
        char* address = nullptr;
        curl_easy_getinfo(handle, CURLINFO_REDIRECT_URL, &address);
        return address ? address : "";
    }
    bool RepeatsForm() const { return Status() == 307 || Status() == 308; }
    float Seconds() const {
        double seconds = 0;
        curl_easy_getinfo(handle, CURLINFO_TOTAL_TIME, &seconds);
        return float(seconds);
    }

    // Call it once, after IsDone has said yes: it reads outcome unchecked and moves the body out.
    Http::Answer TakeAnswer() {
        Http::Answer answer{.status = Status(), .body = std::move(body)};
        if (*outcome == CURLE_OK) {
            bool good = answer.status >= 200 && answer.status < 300;
            answer.result = good ? Http::Result::Success : Http::Result::HttpError;
            if (!good) answer.error = "status " + std::to_string(answer.status);
            return answer;
        }
        // Other failures keep the ConnectionError that an Answer starts with. A body refused by
        // Receive arrives here as CURLE_WRITE_ERROR.
        for (CURLcode code : {CURLE_WRITE_ERROR, CURLE_BAD_CONTENT_ENCODING, CURLE_PARTIAL_FILE})
            if (*outcome == code) answer.result = Http::Result::DataError;
        answer.error = *errorText ? errorText : curl_easy_strerror(*outcome);
        return answer;
    }

private:
    static size_t Receive(char* data, size_t, size_t size, void* self) {
        auto& transfer = *static_cast<Transfer*>(self);
        // Taking fewer bytes than offered makes curl break off. With a limit of 100 and 90
        // received, 10 more fit and 11 do not.
        if (transfer.body.size() + size > transfer.sizeLimit) return 0;
        transfer.body.append(data, size);
        return size;
    }
    // The pair "a b", "1&2" becomes a%20b=1%262, so that = and & in the data can't pass for
    // separators.
    std::string FormText(const Http::Pairs& form) const {
        std::string text;
        auto append = [&](const std::string& part) {
            char* escaped = curl_easy_escape(handle, part.data(), int(part.size()));
            text += escaped;
            curl_free(escaped);
        };
        for (auto& [name, value] : form) {
            if (!text.empty()) text += '&';
            append(name);
            text += '=';
            append(value);
        }
        return text;
    }
    int Status() const {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        return int(status);
    }

    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    size_t sizeLimit;
    std::string body;
    std::optional<CURLcode> outcome;
    char errorText[CURL_ERROR_SIZE] = "";
};

// Why a request cannot even start; usually empty.
std::string Objection(const Http::Request& request) {
    if (request.address.empty()) return "not available";
    if (Origin(request.address).empty()) return "not a safe address: " + request.address;
    for (auto& [name, value] : request.headers)
        if ((name + value).find_first_of("\r\n") != std::string::npos) return "a line break in the header " + name;
    return {};
}

} // namespace

Task<Http::Answer> Http::Send(Request request) {
    Answer answer{.error = Objection(request)};
    if (!answer.error.empty()) co_return answer;

    // Counts from 5 down to 0, so at most six transfers run; a redirect from the sixth is refused.
    for (int redirectsLeft = 5;; redirectsLeft--) {
        Transfer transfer(request);
        while (!transfer.IsDone()) co_await NextFrame();
        answer = transfer.TakeAnswer();
        auto next = transfer.RedirectAddress();
        if (next.empty()) break;
        // The headers go along on each hop, hence the same origin. A refused redirect keeps its
        // own status, such as 302, and HttpError.
        if (Origin(next) != Origin(request.address) || redirectsLeft == 0) {
            answer.error = "not redirected to " + next;
            break;
        }
        request.address = next;
        // The hops share one timeout. Its floor of a millisecond matters: curl takes 0 for no
        // limit at all.
        request.timeout = std::max(0.001f, request.timeout - transfer.Seconds());
        if (!transfer.RepeatsForm()) request.form.clear();
    }
    co_return answer;
}
