#include "engine/web.h"

#include "engine/app.h"
#include "engine/clock.h"
#include "engine/jobs.h"
#include "engine/log.h"

#include <atomic>
#include <mutex>
#include <set>
#include <thread>

#include <curl/curl.h>

namespace engine {

struct WebAnswer::State {
    bool done = false, connected = false;
    int status = 0;
    std::string body;

    // Asked for within this program
    std::string standIn;
    WebRequest request;
    double arrives = 0, timeOut = 0; // game time
    void AskStandIn();
};

bool WebAnswer::Done() const {
    if (state && !state->done && !state->standIn.empty()) state->AskStandIn();
    return state && state->done;
}
bool WebAnswer::Succeeded() const { return Done() && state->connected && state->status < 400; }
int WebAnswer::Status() const { return state ? state->status : 0; }

// An empty handle has no body to refer to, so the reference goes to a static string that outlives
// the call.
const std::string &WebAnswer::Body() const {
    static const std::string none;
    return state ? state->body : none;
}

namespace {

constexpr std::size_t LongestBody = 256 << 10; // bytes; a longer answer counts as failed
constexpr double Way = 0.03;                   // seconds to a stand-in, and back
constexpr long LongestSilence = 8;             // seconds; a service that is away or says nothing is told soon

struct Request {
    std::string address, form;
    bool post = false;
    float timeout = 30;
    std::weak_ptr<WebAnswer::State> answer; // gone: nobody waits any more
    std::string body;
};

/// Carries all requests in a thread of its own, which sleeps while there are none.
class Carrier {
public:
    Carrier() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        transfers = curl_multi_init();
        thread = std::thread([this] { Work(); });
    }
    // The order matters: the flag is set before the wake-up, or the thread could go back to sleep
    // for up to a minute. Curl handles must not be shared between threads, so the transfers are
    // dropped after the join. Their answers never become done.
    ~Carrier() {
        ending = true;
        curl_multi_wakeup(transfers);
        thread.join();
        while (!running.empty())
            Drop(*running.begin());
        curl_multi_cleanup(transfers);
    }

    void Add(std::unique_ptr<Request> request) {
        {
            std::lock_guard held(lock);
            added.push_back(std::move(request));
        }
        // Curl remembers a wake-up that comes while nobody polls, so a request added between the
        // swap and the poll in Work is not slept over.
        curl_multi_wakeup(transfers);
    }

private:
    static std::size_t Receive(char *data, std::size_t, std::size_t size, void *user) {
        auto *request = static_cast<Request *>(user);
        // Taking fewer bytes than offered makes curl end the transfer with an error. With 262000
        // bytes held, 1000 more would make 263000, so they are refused.
        if (request->body.size() + size > LongestBody) return 0;
        request->body.append(data, size);
        return size;
    }

    /// Stops a transfer that nobody waits for any more.
    static int Progress(void *user, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
        // Anything but zero makes curl abort the transfer, which then passes through End like
        // other failures.
        return static_cast<Request *>(user)->answer.expired();
    }

    void Begin(std::unique_ptr<Request> request) {
        CURL *transfer = curl_easy_init();
        // From here curl's private pointer is what keeps track of the request, until Drop takes
        // ownership back. The callbacks use the same address, so the object must not move.
        Request *kept = request.release();
        curl_easy_setopt(transfer, CURLOPT_PRIVATE, kept);
        curl_easy_setopt(transfer, CURLOPT_URL, kept->address.c_str());
        curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https"); // plain ones go to this machine only
        // IsAllowed sees the first address but no redirect, so the rule for redirects has to be
        // given to curl.
        curl_easy_setopt(transfer, CURLOPT_REDIR_PROTOCOLS_STR, "https");
        curl_easy_setopt(transfer, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(transfer, CURLOPT_MAXREDIRS, 5L);
        // Curl must not use signals for its timeouts here, as it runs beside other threads.
        curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L); // who closes the game waits for no name server
        curl_easy_setopt(transfer, CURLOPT_TIMEOUT_MS, static_cast<long>(kept->timeout * 1000));
        curl_easy_setopt(transfer, CURLOPT_CONNECTTIMEOUT, LongestSilence);
        curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_TIME, LongestSilence);
        curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_LIMIT, 1L); // bytes a second
        curl_easy_setopt(transfer, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, Receive);
        curl_easy_setopt(transfer, CURLOPT_WRITEDATA, kept);
        curl_easy_setopt(transfer, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(transfer, CURLOPT_XFERINFOFUNCTION, Progress);
        curl_easy_setopt(transfer, CURLOPT_XFERINFODATA, kept);
        if (kept->post) {
            curl_easy_setopt(transfer, CURLOPT_POSTFIELDSIZE, static_cast<long>(kept->form.size()));
            // Curl does not copy these bytes, so the form must live as long as the transfer.
            curl_easy_setopt(transfer, CURLOPT_POSTFIELDS, kept->form.c_str());
        }
        curl_multi_add_handle(transfers, transfer);
        running.insert(transfer);
    }

    std::unique_ptr<Request> Drop(CURL *transfer) {
        void *user = nullptr;
        // The pointer has to be read before the cleanup, which frees the handle that holds it.
        curl_easy_getinfo(transfer, CURLINFO_PRIVATE, &user);
        running.erase(transfer);
        curl_multi_remove_handle(transfers, transfer);
        curl_easy_cleanup(transfer);
        return std::unique_ptr<Request>(static_cast<Request *>(user));
    }

    void End(CURL *transfer, CURLcode result) {
        long status = 0;
        // Read before Drop, which destroys the transfer.
        curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &status);
        const std::unique_ptr<Request> request = Drop(transfer);
        Jobs::Post([answer = request->answer, result, status, body = std::move(request->body)]() mutable {
            auto state = answer.lock();
            if (!state) return;
            if (result != CURLE_OK) Log::Warning("a web request failed: {}", curl_easy_strerror(result));
            // Connected means that the transfer was completed, whatever the service said: a 404
            // gives connected with status 404, and Succeeded is false because of the status. After
            // a failure the body keeps what had arrived.
            state->connected = result == CURLE_OK;
            state->status = static_cast<int>(status);
            state->body = std::move(body);
            state->done = true;
        });
    }

    void Work() {
        while (!ending) {
            std::vector<std::unique_ptr<Request>> begun;
            {
                std::lock_guard held(lock);
                // Swapping empties the queue at once, so Add never waits for curl's work.
                begun.swap(added);
            }
            for (auto &request : begun)
                Begin(std::move(request));
            int left = 0;
            curl_multi_perform(transfers, &left);
            while (CURLMsg *message = curl_multi_info_read(transfers, &left)) {
                if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
            }
            // While idle, a wake-up ends the long sleep. With transfers running, the loop turns at
            // least about once a second, so that Progress soon notices an abandoned answer.
            curl_multi_poll(transfers, nullptr, 0, running.empty() ? 60000 : 1000, nullptr);
        }
    }

    // Guards the queue alone; the running transfers belong to the thread until it is joined.
    std::mutex lock;
    std::vector<std::unique_ptr<Request>> added;
    CURLM *transfers = nullptr;
    std::set<CURL *> running;
    std::atomic<bool> ending = false;
    std::thread thread;
};

std::unique_ptr<Carrier> carrier;

/// Encrypted, or on this machine.
bool IsAllowed(const std::string &address) {
    std::unique_ptr<CURLU, void (*)(CURLU *)> parts(curl_url(), curl_url_cleanup);
    // Without a scheme the address does not parse and is refused. The port is not part of the
    // host, so plain http to localhost passes on any port.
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

std::map<std::string, WebStandIn::Answer> &StandIns() {
    static std::map<std::string, WebStandIn::Answer> all;
    return all;
}

/// False when no stand-in has that address.
bool SendToStandIn(const Request &request, WebAnswer::State &state) {
    if (!App::Options().handDriven) return false;
    // The map is sorted, so where one address begins with another, the shorter one takes the
    // request.
    for (const auto &[address, answer] : StandIns()) {
        if (!request.address.starts_with(address)) continue;
        const std::string rest = request.address.substr(address.size());
        const std::size_t mark = rest.find('?');
        state.standIn = address;
        if (request.post) state.request.method = "POST";
        // If "/scores?top=3" follows the address, the script is "/scores" and the fields hold top
        // = 3. Form fields come after those of the query, so Field finds the query's first.
        state.request.script = rest.substr(0, mark);
        if (mark != std::string::npos) state.request.fields = Web::Decode(rest.substr(mark + 1));
        for (auto &field : Web::Decode(request.form))
            state.request.fields.push_back(std::move(field));
        state.arrives = Clock::now + 2 * Way;
        // The default timeout of 30 becomes 8 seconds here; one of 5 stays 5.
        state.timeOut =
            Clock::now + std::min(static_cast<double>(request.timeout), static_cast<double>(LongestSilence));
        return true;
    }
    return false;
}

WebAnswer Send(std::unique_ptr<Request> request) {
    auto state = std::make_shared<WebAnswer::State>();
    if (SendToStandIn(*request, *state)) return WebAnswer(state);
    if (!IsAllowed(request->address)) {
        Log::Error("a web request needs an encrypted address");
        state->done = true;
        return WebAnswer(state);
    }
    if (!carrier) carrier = std::make_unique<Carrier>();
    // Must be set before Add, which gives the request away to the other thread.
    request->answer = state;
    carrier->Add(std::move(request));
    return WebAnswer(state);
}

}

void phase::CloseWeb() { carrier.reset(); }

void WebAnswer::State::AskStandIn() {
    if (Clock::now < arrives) return;
    const auto found = StandIns().find(standIn);
    std::optional<WebReply> reply;
    if (found != StandIns().end()) reply = found->second(request);
    if (!reply && Clock::now < timeOut && found != StandIns().end()) return;
    done = true;
    if (!reply || reply->breaksOff || reply->body.size() > LongestBody) return;
    connected = true;
    status = reply->status;
    body = std::move(reply->body);
}

WebStandIn::WebStandIn(std::string address, Answer answer) : address(std::move(address)) {
    StandIns()[this->address] = std::move(answer);
}
WebStandIn::~WebStandIn() { StandIns().erase(address); }

std::string WebRequest::Field(const std::string &name) const {
    for (const auto &[key, value] : fields)
        if (key == name) return value;
    return {};
}

Fields Web::Decode(std::string_view query) {
    const auto digit = [](char character) {
        const auto value = std::string_view("0123456789abcdef").find(static_cast<char>(std::tolower(character)));
        return value == std::string_view::npos ? -1 : static_cast<int>(value);
    };
    const auto plain = [&](std::string_view text) {
        std::string decoded;
        for (std::size_t i = 0; i < text.size(); i++) {
            // "%2B" gives 2 and 11, so 43, a plus sign that is not read again as a space. An
            // incomplete or invalid escape such as "%4" stays as it is.
            const int high = text[i] == '%' && i + 2 < text.size() ? digit(text[i + 1]) : -1,
                      low = high >= 0 ? digit(text[i + 2]) : -1;
            if (low >= 0) i += 2;
            decoded += low >= 0 ? static_cast<char>(high * 16 + low) : text[i] == '+' ? ' ' : text[i];
        }
        return decoded;
    };
    Fields fields;
    while (!query.empty()) {
        const std::string_view field = query.substr(0, query.find('&'));
        query.remove_prefix(std::min(field.size() + 1, query.size()));
        // Without an equals sign the whole field is the name: "a=1&&b" gives a = 1 and b with an
        // empty value, and the gap is skipped.
        const std::size_t equals = std::min(field.find('='), field.size());
        if (!field.empty())
            fields.emplace_back(
                plain(field.substr(0, equals)), plain(field.substr(std::min(equals + 1, field.size()))));
    }
    return fields;
}

std::string Web::Encode(const std::string &value) {
    constexpr std::string_view plain = "-._~";
    std::string text;
    for (char character : value) {
        auto byte = static_cast<unsigned char>(character);
        // Bytes from 128 up are escaped whatever the locale calls a letter, so the two UTF-8 bytes
        // C3 A9 become "%C3%A9". A space becomes "%20".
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
