/*
 * Fills the command table group by group when Rules is constructed.
 */
#include "server/rules.h"

namespace server {

Rules::Rules() {
    addAccounts();
    addLibrary();
    addGroups();
    addTracks();
}

}
