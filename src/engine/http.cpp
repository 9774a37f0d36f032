/*
 * Runs HTTP requests side by side on curl's multi interface, without holding up the caller. `send`
 * only queues an exchange; the bytes move in `update`, which must therefore be called again and
 * again. There a finished exchange is concluded, taken out of the open ones and then reported to
 * its callback. An exchange whose owner has died is closed without a report, as are those still
 * open at destruction.
 */
#include "desktop.h"

#include <curl/curl.h>

#include <cmath>
#include <list>

namespace {

class CurlHttp : public Http {
public:
    explicit CurlHttp(float patience) : patience(patience), multi(curl_multi_init()) {}
    ~CurlHttp() override {
        for (const Exchange& exchange : open) close(exchange);
        curl_multi_cleanup(multi);
    }

    void send(Tracked& owner, HttpRequest request, std::function<void(HttpReply)> ended) override {
        // Put into the list before `prepare`, as curl is given the address of the exchange and of
        // its parts.
        Exchange& exchange = open.emplace_back();
        exchange.owner = owner.life();
        exchange.request = std::move(request);
        exchange.ended = std::move(ended);
        prepare(exchange);
        curl_multi_add_handle(multi, exchange.handle);
    }

    void update() override {
        if (open.empty()) return;
        dropOrphans();
        int running = 0;
        curl_multi_perform(multi, &running);

        // Callbacks may send again or end owners, so they run when curl has nothing more to tell.
        std::list<Exchange> finished;
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            // Copied now, as the message is gone once `conclude` has removed the handle.
            const CURL* const handle = message->easy_handle;
            const CURLcode result = message->data.result;
            for (auto exchange = open.begin(); exchange != open.end(); ++exchange) {
                if (exchange->handle != handle) continue;
                conclude(*exchange, result);
                // Moves the node itself, so addresses into it stay valid. The loop must end here,
                // as the iterator now belongs to `finished`.
                finished.splice(finished.end(), open, exchange);
                break;
            }
        }
        // Each owner is asked for again, since an earlier callback may have ended it.
        for (Exchange& exchange : finished)
            if (isAlive(exchange.owner)) exchange.ended(std::move(exchange.reply));
    }
private:
    struct Exchange {
        Life owner;
        HttpRequest request;
        HttpReply reply;
        std::function<void(HttpReply)> ended;
        CURL* handle = nullptr;
        curl_slist* headers = nullptr;
        char error[CURL_ERROR_SIZE] = "";
    };

    static std::size_t receive(const char* bytes, std::size_t, std::size_t count, void* receiver) {
        Exchange& exchange = *static_cast<Exchange*>(receiver);
        std::string& body = exchange.reply.body;
        // With a limit of 10, 8 bytes pass, but 4 more would make 12: taking 0 of them makes curl
        // give up with CURLE_WRITE_ERROR.
        if (body.size() + count > exchange.request.sizeLimit) return 0; // a write error
        body.append(bytes, count);
        return count;
    }

    void prepare(Exchange& exchange) const {
        CURL* const handle = exchange.handle = curl_easy_init();
        const HttpRequest& request = exchange.request;
        curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // else the end of a request waits for silent name servers
        curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, exchange.error);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, &exchange);
        // Rounded up, as 0 would mean no limit to curl: .0004 seconds become 1 ms.
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, std::lround(std::ceil(request.timeLimit * 1000)));
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, std::lround(patience * 1000));
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, std::lround(std::ceil(patience)));
        if (request.method != "GET") {
            curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
            // curl doesn't copy the body, so the request must live as long as the handle uses it.
            // The size is given because a body may contain zero bytes.
            curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.c_str());
            curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            exchange.headers = curl_slist_append(exchange.headers, ("Content-Type: " + request.contentType).c_str());
            exchange.headers = curl_slist_append(exchange.headers, "Expect:"); // long bodies go out without asking first
            curl_easy_setopt(handle, CURLOPT_HTTPHEADER, exchange.headers);
        }
    }

    void conclude(Exchange& exchange, CURLcode result) const {
        HttpReply& reply = exchange.reply;
        // A reply with status 404 is CURLE_OK too and keeps its body; `error` tells of transfers
        // that failed, and what they had received is dropped.
        if (result == CURLE_OK) {
            long status = 0;
            const char* type = nullptr;
            curl_easy_getinfo(exchange.handle, CURLINFO_RESPONSE_CODE, &status);
            curl_easy_getinfo(exchange.handle, CURLINFO_CONTENT_TYPE, &type);
            reply.status = static_cast<int>(status);
            if (type) reply.contentType = type;
        } else {
            reply.body.clear();
            reply.error = *exchange.error ? exchange.error : curl_easy_strerror(result);
            if (result == CURLE_WRITE_ERROR) reply.error = "the reply is too long";
        }
        close(exchange);
    }

    // The handle leaves `multi` before it is freed, and the headers go last, as the handle refers
    // to them until then. A GET has none, and curl accepts the null list.
    void close(const Exchange& exchange) const {
        curl_multi_remove_handle(multi, exchange.handle);
        curl_easy_cleanup(exchange.handle);
        curl_slist_free_all(exchange.headers);
    }

    void dropOrphans() {
        std::erase_if(open, [&](const Exchange& exchange) {
            if (isAlive(exchange.owner)) return false;
            close(exchange);
            return true;
        });
    }

    // Seconds, for the connection and then for silence; unlike the request's timeLimit it doesn't
    // bound a reply that keeps coming.
    float patience;
    CURLM* multi;
    std::list<Exchange> open; // curl keeps pointers into them
};

}

std::unique_ptr<Http> curlHttp(float patience) { return std::make_unique<CurlHttp>(patience); }
