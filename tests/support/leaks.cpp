// Under the address sanitizer: leaks of graphics drivers aren't ours. Their libraries stay loaded
// to the end, so that their names are still known when the leaks are listed.
#ifdef GELMARK_SANITIZE
extern "C" {
int dlclose(void*) { return 0; }
// What libraries loaded later keep for each thread is read from a wrong place by the leak check, which then crashes.
const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libEGL\nleak:libGL\nleak:libLLVM\n"; }
}
#endif
