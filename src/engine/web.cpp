#include "engine/web.h"

#include "engine/jobs.h"
#include "engine/log.h"

#include <mutex>
#include <thread>

#include <curl/curl.h>

namespace engine {

struct WebAnswer::State {
    bool done = false, connected = false;
    int status = 0;
    std::string body;
};

bool WebAnswer::Done() const { return state && state->done; }
bool WebAnswer::Succeeded() const { return Done() && state->connected && state->status < 400; }
int WebAnswer::Status() const { return state ? state->status : 0; }

const std::string &WebAnswer::Body() const {
    static const std::string none;
    return state ? state->body : none;
}

namespace {

constexpr std::size_t LongestBody = 16 << 20; // bytes; a longer answer counts as failed

struct Request {
    std::string address, form;
    bool post = false;
    float timeout = 30;
    std::weak_ptr<WebAnswer::State> answer; // gone: nobody waits any more
    std::string body;
};

/// Carries all requests in a thread of its own, which sleeps while there are none and ends with the program.
class Carrier {
public:
    Carrier() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        transfers = curl_multi_init();
        std::thread([this] { Work(); }).detach();
    }

    void Add(std::unique_ptr<Request> request) {
        {
            std::lock_guard held(lock);
            added.push_back(std::move(request));
        }
        curl_multi_wakeup(transfers);
    }

private:
    static std::size_t Receive(char *data, std::size_t, std::size_t size, void *user) {
        auto *request = static_cast<Request *>(user);
        if (request->body.size() + size > LongestBody) return 0;
        request->body.append(data, size);
        return size;
    }

    /// Stops a transfer that nobody waits for any more.
    static int Progress(void *user, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
        return static_cast<Request *>(user)->answer.expired();
    }

    void Begin(std::unique_ptr<Request> request) {
        CURL *transfer = curl_easy_init();
        Request *kept = request.release();
        curl_easy_setopt(transfer, CURLOPT_PRIVATE, kept);
        curl_easy_setopt(transfer, CURLOPT_URL, kept->address.c_str());
        curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https"); // plain ones go to this machine only
        curl_easy_setopt(transfer, CURLOPT_REDIR_PROTOCOLS_STR, "https");
        curl_easy_setopt(transfer, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(transfer, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(transfer, CURLOPT_TIMEOUT_MS, static_cast<long>(kept->timeout * 1000));
        curl_easy_setopt(transfer, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, Receive);
        curl_easy_setopt(transfer, CURLOPT_WRITEDATA, kept);
        curl_easy_setopt(transfer, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(transfer, CURLOPT_XFERINFOFUNCTION, Progress);
        curl_easy_setopt(transfer, CURLOPT_XFERINFODATA, kept);
        if (kept->post) {
            curl_easy_setopt(transfer, CURLOPT_POSTFIELDSIZE, static_cast<long>(kept->form.size()));
            curl_easy_setopt(transfer, CURLOPT_POSTFIELDS, kept->form.c_str());
        }
        curl_multi_add_handle(transfers, transfer);
    }

    void End(CURL *transfer, CURLcode result) {
        void *user = nullptr;
        long status = 0;
        curl_easy_getinfo(transfer, CURLINFO_PRIVATE, &user);
        curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &status);
        std::unique_ptr<Request> request(static_cast<Request *>(user));
        curl_multi_remove_handle(transfers, transfer);
        curl_easy_cleanup(transfer);
        Jobs::Post([answer = request->answer, result, status, body = std::move(request->body)]() mutable {
            auto state = answer.lock();
            if (!state) return;
            if (result != CURLE_OK) Log::Warning("a web request failed: {}", curl_easy_strerror(result));
            state->connected = result == CURLE_OK;
            state->status = static_cast<int>(status);
            state->body = std::move(body);
            state->done = true;
        });
    }

    void Work() {
        while (true) {
            std::vector<std::unique_ptr<Request>> begun;
            {
                std::lock_guard held(lock);
                begun.swap(added);
            }
            for (auto &request : begun)
                Begin(std::move(request));
            int running = 0, left = 0;
            curl_multi_perform(transfers, &running);
            while (CURLMsg *message = curl_multi_info_read(transfers, &left)) {
                if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
            }
            curl_multi_poll(transfers, nullptr, 0, running ? 1000 : 60000, nullptr);
        }
    }

    std::mutex lock;
    std::vector<std::unique_ptr<Request>> added;
    CURLM *transfers = nullptr;
};

/// Encrypted, or on this machine.
bool IsAllowed(const std::string &address) {
    std::unique_ptr<CURLU, void (*)(CURLU *)> parts(curl_url(), curl_url_cleanup);
    if (curl_url_set(parts.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return false;
    auto part = [&](CURLUPart which) {
        char *text = nullptr;
        curl_url_get(parts.get(), which, &text, 0);
        std::string copy = text ? text : "";
        curl_free(text);
        return copy;
    };
    std::string host = part(CURLUPART_HOST), scheme = part(CURLUPART_SCHEME);
    return scheme == "https" || (scheme == "http" && (host == "localhost" || host == "127.0.0.1" || host == "[::1]"));
}

std::string Encoded(const Fields &fields) {
    std::string text;
    for (auto &[name, value] : fields)
        text += (text.empty() ? "" : "&") + Web::Encode(name) + "=" + Web::Encode(value);
    return text;
}

WebAnswer Send(std::unique_ptr<Request> request) {
    auto state = std::make_shared<WebAnswer::State>();
    if (!IsAllowed(request->address)) {
        Log::Error("a web request needs an encrypted address");
        state->done = true;
        return WebAnswer(state);
    }
    static Carrier &carrier = *new Carrier;
    request->answer = state;
    carrier.Add(std::move(request));
    return WebAnswer(state);
}

}

std::string Web::Encode(const std::string &value) {
    constexpr std::string_view plain = "-._~";
    std::string text;
    for (char character : value) {
        auto byte = static_cast<unsigned char>(character);
        bool isPlain = (byte < 128 && std::isalnum(byte)) || plain.find(character) != std::string_view::npos;
        text += isPlain ? std::string(1, character) : fmt::format("%{:02X}", byte);
    }
    return text;
}

WebAnswer Web::Get(const std::string &address, const Fields &query, float timeoutSeconds) {
    auto request = std::make_unique<Request>();
    request->address = address;
    if (!query.empty()) request->address += (address.find('?') == std::string::npos ? "?" : "&") + Encoded(query);
    request->timeout = timeoutSeconds;
    return Send(std::move(request));
}

WebAnswer Web::Post(const std::string &address, const Fields &form, float timeoutSeconds) {
    auto request = std::make_unique<Request>();
    request->address = address;
    request->form = Encoded(form);
    request->post = true;
    request->timeout = timeoutSeconds;
    return Send(std::move(request));
}

}
