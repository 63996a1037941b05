/*
 * Starts HTTP requests and lets the caller poll them frame by frame. Send picks the route by URL:
 * a service handler, a test double, a resource file, or HttpWorker, whose one thread drives curl.
 * Results go through State::Finish into the shared state, where IsRunning and Response find them.
 * Requests outside the worker have no timer of their own: if no answer comes, they end only when
 * IsRunning is polled after the timeout, or by Cancel.
 */
#include "platform/net/web.h"

#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <openssl/ssl.h>

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/io/files.h"
#include "platform/io/resources.h"
#include "platform/scene/time.h"

namespace engine {

// Shared by the WebRequest, its copies, and the worker or service that answers, so it lives until
// the last of them lets go. The inputs are set before it is handed over and not changed later;
// `response` may be read only after `done` is seen.
struct WebRequest::State {
    std::string url;
    float timeout;
    size_t maxSize;
    std::optional<std::string> postBody;
    bool isOnWorker = false;              // the worker has its own timeout, in wall-clock time
    int64_t frame = Time::FrameCount();   // when the request was made
    double startTicks = Time::RealTicks();
    WebResponse response;
    std::atomic<bool> done = false;

    // The first result counts: a cancellation may race with the worker.
    void Finish(WebResponse result) {
        // The exchange lets a single caller through. `done` can't serve for that, since it must
        // stay false until the response is completely written.
        if (isFinishing.exchange(true)) return;
        response = std::move(result);
        // Release order publishes the response: a thread that loads `done` as true with acquire
        // also sees the finished strings.
        done.store(true, std::memory_order_release);
    }

private:
    std::atomic<bool> isFinishing = false;
};

namespace {

using State = WebRequest::State;

constexpr std::string_view servicePrefix = "service:";
std::optional<Web::Fake> activeFake;
Web::Service service;
bool hasLocalNetwork = false;

// Runs all transfers concurrently on one background thread, started by the first request.
class HttpWorker {
public:
    static HttpWorker& Instance() {
        static HttpWorker worker;
        return worker;
    }

    void Add(std::shared_ptr<State> state) {
        std::lock_guard lock(mutex);
        pending.push_back(std::move(state));
        if (!thread.joinable()) thread = std::thread([this] { Run(); });
        Wake();
    }
    // curl allows this call from other threads while the worker uses the handle. A wake-up between
    // two polls isn't lost: it makes the next poll return at once.
    void Wake() { curl_multi_wakeup(transfers); }

private:
    struct Transfer {
        std::shared_ptr<State> state;
        std::string body;
    };

    // Otherwise a transfer could last for as long as the server likes, and keep the game from closing.
    static CURLcode EndReads(CURL*, void* context, void*) {
        SSL_CTX_clear_mode(static_cast<SSL_CTX*>(context), SSL_MODE_AUTO_RETRY);
        return CURLE_OK;
    }

    static size_t AppendBody(const char* bytes, size_t, size_t count, void* userData) {
        auto& [state, body] = *static_cast<Transfer*>(userData);
        // With a `maxSize` of 100 and 90 bytes stored, a piece of 10 still fits. For one of 11,
        // curl sees a count that differs from what it passed, and End reports a write error.
        if (body.size() + count > state->maxSize) return 0;   // aborts the transfer
        body.append(bytes, count);
        return count;
    }

    HttpWorker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        transfers = curl_multi_init();
    }
    ~HttpWorker() {
        // Set before waking, or the worker could check the flag too early and sleep for up to
        // another second. The join precedes the clean-up because Run still releases its handles.
        isStopping = true;
        Wake();
        if (thread.joinable()) thread.join();
        curl_multi_cleanup(transfers);
        curl_global_cleanup();
    }

    void Run() {
        while (!isStopping) {
            {
                std::lock_guard lock(mutex);
                for (std::shared_ptr<State>& state : pending) Begin(std::move(state));
                pending.clear();
            }
            // Iterates over a copy, because Release erases from `active`.
            for (CURL* handle : std::vector(active)) {
                if (TransferOf(handle).state->done) Release(handle);   // cancelled
            }
            int running = 0, left = 0;
            curl_multi_perform(transfers, &running);
            while (const CURLMsg* message = curl_multi_info_read(transfers, &left)) {
                if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
            }
            curl_multi_poll(transfers, nullptr, 0, 1000, nullptr);
        }
        while (!active.empty()) Release(active.back());
    }

    void Begin(std::shared_ptr<State> state) {
        CURL* handle = curl_easy_init();
        auto* transfer = new Transfer{std::move(state), {}};
        curl_easy_setopt(handle, CURLOPT_URL, transfer->state->url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
        // curl keeps only a pointer to the body, so the text has to stay in the state, unchanged,
        // until the handle is gone.
        if (const auto& body = transfer->state->postBody) curl_easy_setopt(handle, CURLOPT_POSTFIELDS, body->c_str());
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(transfer->state->timeout * 1000));
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);   // don't wait for DNS lookups on exit
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_SSL_CTX_FUNCTION, EndReads);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, AppendBody);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer);
        curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer);
        curl_multi_add_handle(transfers, handle);
        active.push_back(handle);
    }

    void End(CURL* handle, CURLcode result) {
        Transfer& transfer = TransferOf(handle);
        long code = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
        int status = static_cast<int>(code);
        // A transfer error drops the partial body. Otherwise the status decides: 204 succeeds,
        // while 404 fails with the text "HTTP status 404" and the page in `errorBody`.
        if (result != CURLE_OK) transfer.state->Finish({false, curl_easy_strerror(result)});
        else if (status < 400) transfer.state->Finish({true, std::move(transfer.body), status});
        else transfer.state->Finish({false, "HTTP status " + std::to_string(status), status, std::move(transfer.body)});
        Release(handle);
    }

    static Transfer& TransferOf(CURL* handle) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
        return *transfer;
    }

    // Ends a handle's life, whether its transfer is complete or not, without touching the result.
    // The transfer is deleted last because curl points into it until the clean-up; references from
    // TransferOf are invalid afterwards.
    void Release(CURL* handle) {
        Transfer* transfer = &TransferOf(handle);
        std::erase(active, handle);
        curl_multi_remove_handle(transfers, handle);
        curl_easy_cleanup(handle);
        delete transfer;
    }

    CURLM* transfers;
    std::vector<CURL*> active;   // worker thread only
    std::mutex mutex;
    std::vector<std::shared_ptr<State>> pending;
    std::atomic<bool> isStopping = false;
    std::thread thread;
};

WebResponse ReadResource(const std::string& path) {
    std::optional<std::string> text = ReadFile(FindResource(path).string());
    return text ? WebResponse{true, *text} : WebResponse{false, "resource not found: " + path};
}

bool IsConnected() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return true;   // unknown, so let the request try
    bool found = false;
    for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
        bool isNetwork =
            entry->ifa_addr && (entry->ifa_addr->sa_family == AF_INET || entry->ifa_addr->sa_family == AF_INET6);
        // Entries of other address families, or with no address at all, don't count, nor does
        // loopback, which runs without any network.
        found |= isNetwork && (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(first);
    return found;
}

std::string EncodeForm(const Web::Form& form) {
    std::string body;
    // The pairs {"a", "1 2"} and {"b", "&"} become "a=1%202&b=%26". Escaping keeps a "&" or "="
    // inside a value from splitting fields.
    for (const auto& [name, value] : form) body += (body.empty() ? "" : "&") + UrlEncode(name) + "=" + UrlEncode(value);
    return body;
}

// The order of the cases matters: service addresses reach the handler even with a fake, and a fake
// with `respond` also gets resource addresses, while one without it leaves them to ReadResource.
WebRequest Send(const std::string& url, const std::optional<Web::Form>& form, float timeout, size_t maxSize) {
    auto state = std::make_shared<State>();
    state->url = url;
    state->timeout = timeout;
    state->maxSize = maxSize;
    bool isHttp = url.starts_with("https://") || url.starts_with("http://");
    if (url.starts_with(servicePrefix)) {
        // Holds the state, so the handler may answer later, even if the request object is gone by
        // then.
        auto finish = [state](WebResponse response) { state->Finish(std::move(response)); };
        if (service) service(url.substr(servicePrefix.size()), form.value_or(Web::Form()), finish);
        else finish({false, "no service"});
    } else if (activeFake && (isHttp || activeFake->respond)) {
        std::optional<WebResponse> response;
        if (!activeFake->hasNetwork) response = WebResponse{false, "no network connection"};
        else if (activeFake->respond) response = activeFake->respond(url);
        if (response) state->Finish(*response);
    } else if (!isHttp) {
        state->Finish(form ? WebResponse{false, "cannot post to a resource: " + url} : ReadResource(url));
    } else {
        if (form) state->postBody = EncodeForm(*form);
        state->isOnWorker = true;
        // The worker reads the state from here on, so its inputs must all be set by now.
        HttpWorker::Instance().Add(state);
    }
    return WebRequest(state);
}

}   // namespace

bool WebRequest::IsRunning() const {
    // Even a finished request counts as running in the frame that made it, so a resource arrives
    // in a later frame just as a download does.
    if (state->frame == Time::FrameCount()) return true;
    if (state->done.load(std::memory_order_acquire)) return false;
    if (state->isOnWorker || Time::RealTicks() - state->startTicks < Time::ToTicks(state->timeout)) return true;
    state->Finish({false, "timed out"});
    return false;
}

const WebResponse& WebRequest::Response() const { return state->response; }

void WebRequest::Cancel() {
    if (state->done) return;
    state->Finish({false, "cancelled"});
    // Lets the worker drop the transfer now and not after a poll of up to a second.
    if (state->isOnWorker) HttpWorker::Instance().Wake();
}

WebRequest Web::Get(const std::string& url, float timeout, size_t maxSize) {
    return Send(url, std::nullopt, timeout, maxSize);
}

WebRequest Web::Post(const std::string& url, Form form, float timeout) {
    return Send(url, std::move(form), timeout, defaultMaxSize);
}

void Web::SetService(Service handler) { service = std::move(handler); }

void Web::SetLocalNetwork(bool value) { hasLocalNetwork = value; }

// Screens call this every frame, so the result is cached for a second.
bool Web::HasNetwork() {
    if (activeFake) return activeFake->hasNetwork;
    if (hasLocalNetwork) return true;
    static bool isConnected = false;
    static double lastCheck = -1e9;
    // A clock that has gone back also forces a check, or the old result would stay until the clock
    // caught up.
    if (double now = Time::RealTicks(); now - lastCheck >= Time::ticksPerSecond || now < lastCheck) {
        lastCheck = now;
        isConnected = IsConnected();
    }
    return isConnected;
}

void Web::SetFake(std::optional<Fake> fake) { activeFake = std::move(fake); }

std::string UrlEncode(std::string_view text) {
    if (text.empty()) return {};   // curl takes a length of 0 to mean a null-terminated string
    std::unique_ptr<char, decltype(&curl_free)> escaped(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    if (!escaped) throw std::bad_alloc();
    return escaped.get();
}

}   // namespace engine
