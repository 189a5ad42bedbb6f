// Under the address sanitizer: leaks of graphics drivers aren't ours. Their libraries stay loaded
// to the end, so that their names are still known when the leaks are listed.
#ifdef __SANITIZE_ADDRESS__
extern "C" {
int dlclose(void*) { return 0; }
const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libEGL\nleak:libGL\nleak:libLLVM\n"; }
}
#endif
